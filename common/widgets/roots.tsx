// Where the kit's components live on the page: each widget is a tree of its own on one host element,
// wrapped in the console's theme and the kit's texts.
import { ConfigProvider, type ThemeConfig } from 'antd'
import type { CSSProperties, ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { getLanguage } from '../i18n.ts'
import { iconSVG } from '../ui-actions.ts'
import { kitLocales, kitTheme } from './theme.ts'

type SelectOptions = NonNullable<NonNullable<ThemeConfig['components']>['Select']>

const optionHeight = 36

interface ProviderProps {
  children?: ReactNode
  selectOptions?: SelectOptions
}

function ThemedKit({ children, selectOptions }: ProviderProps) {
  const theme = kitTheme({ operator: true })
  const select = { ...theme.components?.Select, optionHeight, ...selectOptions }
  const measures = selectOptions ? `-${Object.values(selectOptions).join('-').replaceAll(/\W+/g, '-')}` : ''
  return (
    <ConfigProvider
      button={{ autoInsertSpace: false }}
      locale={kitLocales[getLanguage()]}
      theme={{
        ...theme,
        cssVar: { key: `${theme.cssVar?.key}${measures}` },
        components: { ...theme.components, Select: select },
      }}
    >
      {children}
    </ConfigProvider>
  )
}

/** Wraps widgets in the console's theme, which they follow from then on, and the kit's texts. */
export function kitProvider(props: ProviderProps): ReactNode {
  return <ThemedKit {...props} />
}

/** The named icon, `size` pixels wide; empty for a name that the icon set does not hold. */
export function controlIcon(name: string, size = 16) {
  const style: CSSProperties = { fontSize: size }
  return (
    <span
      className="console-control-icon"
      aria-hidden="true"
      style={style}
      // biome-ignore lint/security/noDangerouslySetInnerHtml: the drawings are the console's own.
      dangerouslySetInnerHTML={{ __html: iconSVG(name) }}
    />
  )
}

/** Roots whose host may leave the page at any time; the scan for selects takes them down afterwards. */
export const widgetRoots = new Map<HTMLElement, Root>()

let rootCount = 0

/** Each root counts its elements' ids by itself, so it needs a prefix of its own. */
export function createWidgetRoot(host: HTMLElement): Root {
  rootCount += 1
  return createRoot(host, { identifierPrefix: `w${rootCount}-` })
}

/** Renders so that the caller finds the elements in the host at once. */
export function renderNow(root: Root, content: ReactNode): void {
  flushSync(() => root.render(kitProvider({ children: content })))
}

export function mountWidget(host: HTMLElement, content: ReactNode): (content: ReactNode) => void {
  const root = createWidgetRoot(host)
  widgetRoots.set(host, root)
  const render = (next: ReactNode) => renderNow(root, next)
  render(content)
  return render
}
