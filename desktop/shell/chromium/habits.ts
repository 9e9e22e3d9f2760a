// What the browser would do by itself, as one that people browse with, and must not do on the program's pages. What it
// makes of keys, clicks and the wheel is kept from it in the pages themselves (page-guard.ts).
import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { unusedFeatures } from '../unused-features.ts'

export const disabledFeatures = [
  ...unusedFeatures,
  // Pages of its own address bar cost more at the start than the window itself.
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
].join()

const preferences = {
  // Its question after a sign-in covers the console; who says yes lets the next person at this computer sign in.
  credentials_enable_service: false,
  credentials_enable_autosignin: false,
  // It would keep e-mail addresses readable on the disk, and offer them to the next person.
  autofill: { enabled: false, profile_enabled: false, credit_card_enabled: false },
  // It offers to translate the pages of strangers.
  translate: { enabled: false },
  // The program tells of downloads itself.
  download_bubble: { partial_view_enabled: false },
}
const profilePreferences = { password_manager_enabled: false }

/** Where earlier versions let it keep passwords and what was typed into forms. */
const typedFiles = /^(?:Login Data|Web Data)/

/** The system's language. By itself the browser names only one that it has been translated to. */
function systemLocale(): string | undefined {
  const { locale } = Intl.DateTimeFormat().resolvedOptions()
  return locale === 'und' ? undefined : locale
}

interface StoredPreferences {
  credentials_enable_service?: boolean
  intl?: object
  partition?: object
  profile?: object
}

function readPreferences(file: string): StoredPreferences {
  try {
    return JSON.parse(readFileSync(file, 'utf8')) ?? {}
  } catch {
    // None yet, or none that the browser could read either.
    return {}
  }
}

/** Before the browser starts: it reads its preferences only then. */
export function switchOffHabits(profile: string): void {
  const folder = join(profile, 'Default')
  mkdirSync(folder, { recursive: true })
  const file = join(folder, 'Preferences')
  const stored = readPreferences(file)
  if (stored.credentials_enable_service !== false) {
    for (const name of readdirSync(folder)) if (typedFiles.test(name)) rmSync(join(folder, name), { force: true })
  }
  const text = {
    ...stored,
    ...preferences,
    profile: { ...stored.profile, ...profilePreferences },
    intl: { ...stored.intl, accept_languages: systemLocale() },
    // It keeps the size that somebody once gave a page.
    partition: { ...stored.partition, per_host_zoom_levels: {} },
  }
  writeFileSync(file, JSON.stringify(text))
}
