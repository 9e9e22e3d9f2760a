// The sign-in screens: signing in, registering with a code from an e-mail, and asking for a new password.
// They fill their host and reach the service only through the `submit` that they are given.
import { createRoot } from 'react-dom/client'
import { AuthScreen, type DesktopAuthProps } from './desktop-auth/screen.tsx'

export type { DesktopAuthProps } from './desktop-auth/screen.tsx'

/** Answers the call that takes the screens down again. */
export function mountDesktopAuth(host: HTMLElement, props: DesktopAuthProps): () => void {
  const root = createRoot(host, { identifierPrefix: 'auth-' })
  root.render(<AuthScreen {...props} />)
  return () => root.unmount()
}
