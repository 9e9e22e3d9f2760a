// The component kit in the console's colours: reads the page's design tokens and turns them into a kit
// theme, again whenever the appearance, the contrast, the motion preference or the pointer changes.
import { theme as kit, type ThemeConfig } from 'antd'
import type { Locale } from 'antd/es/locale'
import enUS from 'antd/es/locale/en_US'
import koKR from 'antd/es/locale/ko_KR'
import zhCN from 'antd/es/locale/zh_CN'
import zhTW from 'antd/es/locale/zh_TW'
import { useSyncExternalStore } from 'react'
import type { Language } from '../i18n.ts'

/**
 * Builds kit themes from the CSS custom properties on the document element and holds the locale
 * and language tag tables. A rendering widget subscribes to a small store whose snapshot is a
 * string of the page's conditions. That string and the operator flag form the key of a theme
 * cache, and the computed styles are read when the key is new. A changed condition gives another
 * string, so subscribed widgets render again and look up the theme for it.
 */
export const kitLocales: Readonly<Record<Language, Locale>> = { 'zh-CN': zhCN, 'zh-TW': zhTW, en: enUS, ko: koKR }

/** By which tag a language is named in another language. */
export const languageTags: Readonly<Record<Language, string>> = {
  'zh-CN': 'zh-Hans',
  'zh-TW': 'zh-Hant',
  en: 'en',
  ko: 'ko',
}

const reducedMotion = '(prefers-reduced-motion: reduce)'
/**
 * The store both listens to this list and writes it into the snapshot, so a condition added here
 * takes part in both. The order shapes the snapshot, and with it the cache keys and the style
 * sheet names.
 */
const conditions = ['(prefers-contrast: more)', reducedMotion, '(pointer: coarse)']

/** Equal states give an equal snapshot, so nothing renders again without need. */
const appearanceStore = {
  // React is handed this function bare, so it must not use `this`. The query objects are kept for
  // the clean-up, because matchMedia gives a new object at each call and a listener has to be
  // removed from the one it was added to.
  subscribe(changed: () => void): () => void {
    const root = new MutationObserver(changed)
    root.observe(document.documentElement, { attributes: true, attributeFilter: ['data-appearance'] })
    const queries = conditions.map(condition => matchMedia(condition))
    for (const query of queries) query.addEventListener('change', changed)
    return () => {
      root.disconnect()
      for (const query of queries) query.removeEventListener('change', changed)
    }
  },
  snapshot(): string {
    const { appearance } = document.documentElement.dataset
    // Dark appearance with reduced motion alone gives 'dark:false:true:false'. Without the
    // attribute the first part is empty. React compares snapshots by identity, so a string is
    // stable here where a new array at each call would look like a constant change.
    return [appearance, ...conditions.map(condition => matchMedia(condition).matches)].join(':')
  },
}

type Derivation = typeof kit.darkAlgorithm

/** The kit's dark derivation would also change the brand and status colours, which the tokens fix. */
const darkAlgorithm: Derivation = (seed, derived) => {
  // The seed carries these colours as the theme's tokens set them. They are spread after the kit's
  // result and therefore win, while the rest of the dark derivation stays.
  const { colorPrimary, colorInfo, colorLink, colorSuccess, colorWarning, colorError } = seed
  return {
    ...kit.darkAlgorithm(seed, derived),
    colorPrimary,
    colorInfo,
    colorLink,
    colorSuccess,
    colorWarning,
    colorError,
  }
}

/** Made once for each state: reading the tokens can cost a whole style pass, in the middle of a push. */
const themes = new Map<string, ThemeConfig>()

/** Called while a widget renders; the widget then follows the appearance. */
export function kitTheme({ operator = false } = {}): ThemeConfig {
  // biome-ignore lint/correctness/useHookAtTopLevel: only rendering widgets call this.
  const snapshot = useSyncExternalStore(appearanceStore.subscribe, appearanceStore.snapshot)
  // For example 'true dark:false:true:false'. The flag belongs in the key because operator themes
  // have other sizes and tag colours.
  const key = `${operator} ${snapshot}`
  const theme = themes.get(key) ?? readTheme(snapshot, operator)
  // Entries stay for the life of the page, so the tokens must depend on nothing beyond what the
  // key names. A token changed within one state would not reach a theme that is already stored.
  // Widgets in the same state also receive the same object.
  themes.set(key, theme)
  return theme
}

/**
 * The snapshot serves just to name the theme. The tokens, the appearance and the motion preference
 * are read live, so this has to run while the page is still in the state the snapshot describes;
 * otherwise one state's colours would be stored under another's key.
 */
function readTheme(snapshot: string, operator: boolean): ThemeConfig {
  const root = getComputedStyle(document.documentElement)
  // A custom property may come back with the white space of its declaration, and an undefined one
  // comes back as an empty string, not as an error.
  const token = (name: string) => root.getPropertyValue(`--${name}`).trim()

  const accentInk = token('accent-ink')
  const onAction = token('on-action')
  // Components that spread this get the action fill in place of the accent, which remains the
  // primary colour for the rest of the kit.
  const action = {
    colorPrimary: token('action-fill'),
    colorPrimaryHover: token('action-hover'),
    colorPrimaryActive: token('action-active'),
  }
  // The kit wants sizes as plain numbers of pixels. '40px' gives 40, but '2.5rem' would give 2.5,
  // so these three tokens have to be written in pixels. They are read for both kinds of theme and
  // used for operator themes.
  const controlSize = Number.parseFloat(token('operator-control-size'))
  const controlHeight = Number.parseFloat(token('operator-control-base-height'))
  const controlRadius = Number.parseFloat(token('operator-control-radius'))

  // Any appearance other than 'dark', a missing one included, takes the default algorithm. The
  // colons of the snapshot become hyphens because the key serves as a class name:
  // 'kit-operator-dark-false-true-false'. Where `operator` is false, the conditional spreads add
  // nothing. Values under `components` override the general tokens for that component alone.
  return {
    algorithm: document.documentElement.dataset.appearance === 'dark' ? darkAlgorithm : kit.defaultAlgorithm,
    // One name for each state: the many widget roots then share the kit's style sheets.
    cssVar: { key: `kit-${operator ? 'operator' : 'page'}-${snapshot.replaceAll(':', '-')}` },
    token: {
      motion: !matchMedia(reducedMotion).matches,
      colorPrimary: token('accent'),
      colorPrimaryHover: token('accent-hover'),
      colorPrimaryActive: token('accent-active'),
      colorPrimaryBg: token('tint'),
      colorPrimaryBgHover: token('tint-hover'),
      colorPrimaryBorder: token('accent-line'),
      colorPrimaryText: accentInk,
      colorLink: accentInk,
      colorLinkHover: accentInk,
      colorLinkActive: accentInk,
      colorInfo: token('accent'),
      colorInfoBg: token('tint'),
      colorInfoBorder: token('accent-line'),
      colorTextBase: token('ink'),
      colorText: token('ink'),
      colorTextHeading: token('ink'),
      colorTextSecondary: token('muted'),
      colorTextTertiary: token('muted'),
      colorTextPlaceholder: token('muted'),
      colorTextQuaternary: token('control-line'),
      colorIcon: token('control-line'),
      colorIconHover: token('ink'),
      colorBgBase: token('paper'),
      colorBgContainer: token('paper'),
      colorBgElevated: token('elevated'),
      colorBgLayout: token('canvas'),
      colorBgSpotlight: token('spotlight'),
      colorBgMask: token('scrim'),
      colorFill: token('control-active'),
      colorFillSecondary: token('control-hover'),
      colorFillTertiary: token('surface'),
      colorFillQuaternary: token('surface'),
      colorBorder: token('control-line'),
      colorBorderSecondary: token('line'),
      colorSplit: token('line'),
      colorError: token('danger'),
      colorErrorText: token('danger'),
      colorErrorHover: token('danger-hover'),
      colorErrorActive: token('danger-hover'),
      colorErrorBg: token('danger-bg'),
      colorWarning: token('attention'),
      colorWarningText: token('attention'),
      colorWarningBg: token('attention-bg'),
      colorSuccess: token('success-indicator'),
      colorSuccessBg: token('success-bg'),
      colorSuccessText: token('success'),
      boxShadowSecondary: token('menu-shadow'),
      fontFamily: root.fontFamily,
      ...(operator && {
        fontSize: controlSize,
        fontSizeLG: controlSize,
        controlHeight,
        controlHeightLG: controlHeight,
        controlHeightSM: controlHeight,
        borderRadius: controlRadius,
        borderRadiusLG: controlRadius,
      }),
    },
    components: {
      Button: {
        ...action,
        primaryShadow: 'none',
        defaultShadow: 'none',
        dangerShadow: 'none',
        primaryColor: onAction,
        dangerColor: token('on-danger'),
        defaultBorderColor: token('button-line'),
        defaultHoverBorderColor: token('button-line'),
        defaultActiveBorderColor: token('button-line'),
        defaultHoverBg: token('control-hover'),
        defaultHoverColor: token('ink'),
        defaultActiveBg: token('control-active'),
        defaultActiveColor: token('ink'),
        textHoverBg: token('control-hover'),
      },
      Badge: { colorTextLightSolid: token('on-danger') },
      ...(operator && { Tag: { colorSuccess: token('success'), colorInfo: accentInk } }),
      Checkbox: { ...action, colorWhite: onAction },
      DatePicker: { ...action, colorTextLightSolid: onAction },
      Menu: {
        itemSelectedColor: accentInk,
        subMenuItemSelectedColor: accentInk,
        horizontalItemSelectedColor: accentInk,
        horizontalItemHoverColor: accentInk,
      },
      Radio: { ...action, colorWhite: onAction, buttonSolidCheckedColor: onAction },
      Switch: {
        ...action,
        colorTextLightSolid: onAction,
        handleBg: onAction,
        colorTextQuaternary: token('switch-off'),
        colorTextTertiary: token('switch-off-hover'),
      },
      Tabs: { itemSelectedColor: accentInk, itemHoverColor: accentInk, itemActiveColor: accentInk },
      Input: { activeShadow: `0 0 0 2px ${token('accent-line')}` },
      Select: {
        selectorBg: token('paper'),
        optionActiveBg: token('control-hover'),
        optionSelectedBg: token('tint'),
        optionSelectedColor: accentInk,
      },
    },
  }
}
