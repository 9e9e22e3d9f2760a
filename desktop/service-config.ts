// The settings of this installation. The start-up reads them before anything else, so that an edition
// with another link scheme or other content routes needs only other values here.

export interface ServiceConfiguration {
  /** HTTPS origin of the account service; empty: none is set up, and everything works offline. */
  origin: string
  /** The scheme of links that open the console at a task. */
  linkScheme: string
  /** The one address that the console may open in the system's browser. */
  userGuideUrl: string
  /** Paths of the private origin for which the hymn loader is asked first. */
  hymnRoutes: RegExp
}

export const serviceConfiguration: ServiceConfiguration = {
  origin: '',
  linkScheme: 'velarion',
  userGuideUrl: 'https://www.velarion.example/guide',
  hymnRoutes: /^(?:local-hymns\/|data\/hymn-|assets\/hymn-import\.xlsx$)/,
}
