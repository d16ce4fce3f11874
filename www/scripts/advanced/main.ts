import '../../css/advanced.css';
import { render } from 'lit-html';
import { frame } from './frame';
import { publishNamespace } from './KZ';
import { wireUp } from './wireUp';

publishNamespace();
const place = document.getElementById('client');
if (place) render(frame(), place);
wireUp();
