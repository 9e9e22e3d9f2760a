// Loaded into the host before it starts: Playwright brings its functions as texts, and the pages' security policy then
// lets these run. Pages may also ask the silent server that hangs them (`hang`). All else of the policy holds.
const { set } = Headers.prototype
const forTests = "connect-src 'self' blob: data: http://127.0.0.1:*; script-src 'unsafe-eval'"
Headers.prototype.set = function (name, value) {
  const isPolicy = name === 'Content-Security-Policy'
  set.call(this, name, isPolicy ? value.replace('script-src', forTests) : value)
}
