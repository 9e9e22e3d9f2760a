// The frame of the sign-in screens: photo, language picker, brand and title.
import { Select } from 'antd'
import { type ReactNode, useState } from 'react'
import { type Language, languages } from '../../common/i18n.ts'
import { controlIcon, languageTags } from '../../common/widgets/kit.ts'
import type { FormMode } from './form.tsx'
import { type AuthMessages, desktopAuthTexts } from './texts.ts'

interface AuthLayoutProps {
  language: Language
  /**
   * 'verify' is no mode of the forms: `AuthScreen` passes it while a code is awaited, though its
   * own mode stays 'register'.
   */
  mode: FormMode | 'verify'
  texts: AuthMessages
  onLanguage(language: Language): void
  children: ReactNode
}

const brand = 'VELARION'

/**
 * Draws the frame around whichever form it is given. It keeps no language of its own: the picker
 * reports a choice through `onLanguage`, and the new language comes back as a prop together with
 * its `texts`.
 */
export function AuthLayout({ language, mode, texts, onLanguage, children }: AuthLayoutProps) {
  // Names the languages in the one now shown, so the list changes with each choice: under English
  // the entry for `ko` reads 'Korean'.
  const names = new Intl.DisplayNames([languageTags[language]], { type: 'language' })
  // May be undefined, as a language need not describe each mode; the paragraph is then left out.
  const description = texts.descriptions[mode]
  // Tracked for the Escape key alone. With the list closed the key keeps its default, so it can
  // still act on what surrounds the screens.
  const [isListOpen, setListOpen] = useState(false)
  return (
    <div className="auth-layout" lang={language} data-auth-mode={mode}>
      <div className="auth-photo" aria-hidden="true" />
      <div className="auth-column">
        <Select
          className="auth-language"
          aria-label={texts.language}
          prefix={controlIcon('globe', 18)}
          popupMatchSelectWidth={false}
          size="middle"
          value={language}
          options={languages.map(({ id }) => ({ value: id, label: names.of(languageTags[id]) }))}
          suffix={controlIcon('down')}
          onChange={onLanguage}
          onOpenChange={setListOpen}
          // Escape closes the list, not the dialog around the screens.
          onKeyDown={event => isListOpen && event.key === 'Escape' && event.preventDefault()}
        />
        <div className="auth-panel">
          <div className="auth-brand">
            <img src="./assets/brand-mark.png" alt="" width="54" height="54" />
            <div>
              {language.startsWith('zh') && <span className="auth-product">岚光投影</span>}
              <span className="auth-word" role="img" aria-label={brand}>
                {[...brand].map((letter, place) => (
                  // biome-ignore lint/suspicious/noArrayIndexKey: the word never changes.
                  <span key={place} aria-hidden="true">
                    {letter}
                  </span>
                ))}
              </span>
            </div>
          </div>
          <h1 id="customer-auth-title">
            {mode === 'login' ? desktopAuthTexts[language].loginTitle : texts.titles[mode]}
          </h1>
          {description && <p className="auth-description">{description}</p>}
          {children}
        </div>
      </div>
    </div>
  )
}
