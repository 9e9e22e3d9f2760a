// The small widgets that the workspaces mount directly: rows of buttons, a text field, the badge of the
// reminder button and the success notice.
import { Badge, Button, type ButtonProps, Input, type InputProps, message } from 'antd'
import type { CSSProperties, MouseEvent, ReactNode } from 'react'
import type { Root } from 'react-dom/client'
import { t } from '../i18n.ts'
import { element } from '../ui-actions.ts'
import { controlIcon, createWidgetRoot, kitProvider, mountWidget, renderNow } from './roots.tsx'

/** Other fields are passed to the kit's button as they are. */
export interface ConsoleButton extends Omit<ButtonProps, 'icon' | 'onClick' | 'type' | 'title' | 'children'> {
  /** Already translated; always the accessible name. */
  label: string
  /** A name of the console's icon set. */
  icon?: string
  onClick?(event: MouseEvent<HTMLElement>): void
  type?: 'default' | 'primary' | 'text' | 'link'
  iconOnly?: boolean
  [data: `data-${string}`]: string
}

function consoleButton({ label, icon, onClick, type = 'default', iconOnly = false, ...extra }: ConsoleButton) {
  return (
    <Button
      {...extra}
      key={extra.id ?? label}
      htmlType="button"
      type={type}
      onClick={onClick}
      aria-label={label}
      title={iconOnly ? label : undefined}
      icon={icon ? controlIcon(icon) : undefined}
    >
      {iconOnly ? undefined : label}
    </Button>
  )
}

/** Returns the update: buttons that keep their id, or without one their label, keep their element. */
export function renderConsoleButtons(
  host: HTMLElement,
  buttons: readonly ConsoleButton[],
): (buttons: readonly ConsoleButton[]) => void {
  const render = mountWidget(host, buttons.map(consoleButton))
  return next => render(next.map(consoleButton))
}

export interface ConsoleInput {
  /** The native field inside the widget. */
  input: HTMLInputElement
  /** Fires no event. */
  setValue(text: string): void
}

export function renderConsoleInput(host: HTMLElement, props: InputProps): ConsoleInput {
  const field = (text: string) => (
    <Input {...props} value={text} onInput={event => setValue(event.currentTarget.value)} />
  )
  const render = mountWidget(host, field(''))
  const setValue = (text: string) => render(field(text))
  return { input: host.querySelector('input')!, setValue }
}

interface BadgeState {
  root: Root
  count?: number
  active?: boolean
}

const badges = new WeakMap<HTMLElement, BadgeState>()

export function renderReminderBadge(host: HTMLElement, count: number, active = false): void {
  let badge = badges.get(host)
  if (!badge) {
    badge = { root: createWidgetRoot(host) }
    badges.set(host, badge)
  }
  if (badge.count === count && badge.active === active) return
  badge.count = count
  badge.active = active

  const shown = Math.max(count, active ? 1 : 0)
  const label = active ? t('提醒中，{0} 项提醒', [shown]) : t('{0} 项待执行', [count])
  host.ariaLabel = label
  host.hidden = shown === 0
  const indicator: CSSProperties = {
    backgroundColor: active ? 'var(--success-bg)' : 'var(--elevated)',
    color: active ? 'var(--success)' : 'var(--muted)',
    boxShadow: 'none',
    fontWeight: 650,
  }
  badge.root.render(
    kitProvider({
      children: (
        <Badge count={String(shown)} overflowCount={Number.POSITIVE_INFINITY} title={label} styles={{ indicator }} />
      ),
    }),
  )
}

type NoticeService = ReturnType<typeof message.useMessage>[0]
let notices: NoticeService | undefined

function NoticeHolder(): ReactNode {
  // Over the preview's heading it hides no button that may be wanted next, and the pointer passes through it.
  const left = 'calc(100vw - var(--docked-width, 0px) - var(--preview-width, 100vw) / 2)'
  const styles = { list: { left }, root: { maxWidth: 'var(--preview-width)', pointerEvents: 'none' } } as const
  const [service, holder] = message.useMessage({ maxCount: 1, top: 60, duration: 2.5, styles })
  notices = service
  return holder
}

/** A short notice at the top of the window; a new one takes the place of the one shown. */
export function showConsoleSuccess(text: string): void {
  if (!notices) {
    const host = element('div')
    document.body.append(host)
    renderNow(createWidgetRoot(host), <NoticeHolder />)
  }
  notices?.success(text)
}
