// The settings of this installation. The start-up reads them before anything else, so that an edition
// with another link scheme needs only other values here.

export interface ServiceConfiguration {
  /** HTTPS origin of the account service; empty: none is set up, and everything works offline. */
  origin: string
  /** The scheme of links that open the console at a task. */
  linkScheme: string
  /** The one address that the console may open in the system's browser. */
  userGuideUrl: string
}

export const serviceConfiguration: ServiceConfiguration = {
  origin: '',
  linkScheme: 'velarion',
  userGuideUrl: 'https://www.velarion.example/guide',
}
