/*
 * Draws a page under the product's name with one section for each web service it is given. The
 * sections connect their services and follow their state themselves.
 */
import type * as KZWEB2 from '../../../api-v2';
import { Page } from '../../common/components/page/Page';
import { Toolbar } from '../../header/Toolbar';
import { OemContent } from '../../libs/OemContent';
import { ServiceSection } from './ServiceSection';

type OverviewPageProps = { services: readonly KZWEB2.Service[] };

/** Web services at a glance, with their recorders and cameras. */
export const OverviewPage = ({ services }: OverviewPageProps) => (
  <Page header={<Toolbar title={OemContent.productName} />}>
    {services.map((service) => (
      <ServiceSection key={service.slug} service={service} />
    ))}
  </Page>
);
