// What the page itself is about. Its `Request` has nothing to do with that of the browser, whose place it takes.
var Request = function Request(visitor) {
  this.visitor = visitor;
};
