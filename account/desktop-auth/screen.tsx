// The root of the sign-in screens: which form is shown, in which language, and what goes along from one to the next.
import { Alert, ConfigProvider } from 'antd'
import { type ReactNode, useState } from 'react'
import { failureMessage, type Language, languages } from '../../common/i18n.ts'
import { messages } from '../../common/i18n-messages.ts'
import { kitLocales, kitTheme } from '../../common/widgets/kit.ts'
import { AccountAuthForm, type FormMode, type RequestMode } from './form.tsx'
import { AuthLayout } from './layout.tsx'
import { recall, remember } from './memory.ts'
import { passwordChanged } from './service-answers.ts'
import { authMessage, authMessages, desktopAuthTexts } from './texts.ts'

export interface DesktopAuthProps {
  /** Carries a request out; a failure's message is the text to show. */
  submit(mode: RequestMode, values: Record<string, unknown>): Promise<unknown>
  /**
   * The language to start in when no valid choice made on these screens applies.
   */
  consoleLanguage: Language
  /** The console's language was chosen, and so holds here too. */
  hasConsoleLanguage: boolean
  /** The last sign-in of this computer has expired. */
  expired: boolean
  /** Stands above the sign-in. */
  notice?: string | undefined
}

const languageMemory = 'languang-auth-language'

/**
 * A language chosen on these screens counts only while the console has none chosen. An empty or
 * unknown stored value, such as 'fr', matches no entry and gives way to `consoleLanguage`.
 */
function startLanguage({ consoleLanguage, hasConsoleLanguage }: DesktopAuthProps): Language {
  const chosen = hasConsoleLanguage ? undefined : recall(languageMemory)
  return languages.find(({ id }) => id === chosen)?.id ?? consoleLanguage
}

/**
 * The password notice may arrive in any language of its table row, so it is recognized by the
 * whole row and then taken from the column of the language shown. Without a column or a
 * translation the key itself is shown. Other notices go through `authMessage`.
 */
function noticeIn(language: Language, notice: string): string {
  const row = messages[passwordChanged]
  if (notice !== passwordChanged && !row?.includes(notice)) return authMessage(authMessages[language], notice)
  const column = languages.find(({ id }) => id === language)?.column
  return (column !== undefined && row?.[column]) || passwordChanged
}

/**
 * Order decides in the tokens below: the kit's own values override the sizes listed before them,
 * while `fontFamily` comes last and overrides the kit's. The suffix on the variable key keeps
 * these CSS variables apart from those under the kit's key.
 */
function KitFrame({ language, children }: { language: Language; children: ReactNode }) {
  const theme = kitTheme()
  return (
    <ConfigProvider
      button={{ autoInsertSpace: false }}
      componentSize="large"
      // Inside the dialog, which covers everything else.
      getPopupContainer={trigger => trigger?.closest<HTMLElement>('.auth-layout') ?? document.body}
      locale={kitLocales[language]}
      theme={{
        ...theme,
        cssVar: { key: `${theme.cssVar?.key}-auth` },
        token: {
          borderRadius: 9,
          controlHeightLG: 46,
          fontSize: 16,
          fontSizeLG: 16,
          ...theme.token,
          // The page's rules choose it by the language.
          fontFamily: 'inherit',
        },
        components: { ...theme.components, Form: { itemMarginBottom: 20, labelFontSize: 14, verticalLabelPadding: 0 } },
      }}
      wave={{ disabled: true }}
    >
      {children}
    </ConfigProvider>
  )
}

/**
 * Holds what must outlast a single form: language, mode and identifier. Because the form is keyed
 * by `mode`, its entries, errors and focus are dropped at each change, and the identifier is what
 * gets through.
 */
export function AuthScreen(props: DesktopAuthProps) {
  const { expired, notice } = props
  const [language, setLanguage] = useState(() => startLanguage(props))
  const [mode, setMode] = useState<FormMode>('login')
  const [identifier, setIdentifier] = useState('')
  const [isVerifying, setVerifying] = useState(false)
  const texts = authMessages[language]

  // Stored at once, but `startLanguage` reads it next time only if the console has no chosen
  // language.
  function chooseLanguage(chosen: Language): void {
    setLanguage(chosen)
    remember(languageMemory, chosen)
  }

  // Sending the code of a registration passes through here as 'register' too, so it also carries
  // the language. Failures leave as an `Error` whose message the forms can look up.
  async function submit(request: RequestMode, values: Record<string, unknown>): Promise<unknown> {
    try {
      // The `await` matters: without it a rejected promise would leave the `try` uncaught and keep
      // its raw error.
      return await props.submit(request, request === 'register' ? { ...values, language } : values)
    } catch (error) {
      throw new Error(failureMessage(error))
    }
  }

  // A blank entry keeps the earlier identifier. `setVerifying(false)` makes the frame show the
  // title of the new mode instead of that of the code screen.
  function open(next: FormMode, entered = ''): void {
    setIdentifier(entered.trim() || identifier)
    setVerifying(false)
    setMode(next)
  }

  return (
    <KitFrame language={language}>
      <AuthLayout language={language} mode={isVerifying ? 'verify' : mode} texts={texts} onLanguage={chooseLanguage}>
        {mode === 'login' && (notice || expired) && (
          <Alert
            type="warning"
            showIcon
            title={notice ? noticeIn(language, notice) : desktopAuthTexts[language].sessionExpired}
          />
        )}
        <AccountAuthForm
          key={mode}
          mode={mode}
          texts={texts}
          identifier={identifier}
          submit={submit}
          open={open}
          onVerifying={setVerifying}
        />
      </AuthLayout>
    </KitFrame>
  )
}
