// Loaded into the host before it starts: Playwright brings its functions as texts, and the pages' security policy then
// lets these run. All else of the policy holds.
const { set } = Headers.prototype
Headers.prototype.set = function (name, value) {
  const isPolicy = name === 'Content-Security-Policy'
  set.call(this, name, isPolicy ? value.replace('script-src', "script-src 'unsafe-eval'") : value)
}
