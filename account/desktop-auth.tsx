// The sign-in screens: sign-in, registration with a code from an e-mail, and a forgotten password.
import type { Language } from '../common/i18n.ts'

export interface DesktopAuthProps {
  /** Carries a request out; a failure's message is the text to show. */
  submit(mode: 'login' | 'register' | 'forgot', values: Record<string, unknown>): Promise<unknown>
  consoleLanguage: Language
  /** The console's language was chosen, and so holds here too. */
  hasConsoleLanguage: boolean
  expired: boolean
  notice?: string | undefined
}

/** Answers the call that takes the screens down again. */
export function mountDesktopAuth(_host: HTMLElement, _props: DesktopAuthProps): () => void {
  return () => {}
}
