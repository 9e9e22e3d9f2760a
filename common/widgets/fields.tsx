// The kit's text field, and its notice at the top of the window.
import { Input, type InputProps, message } from 'antd'
import type { ReactNode } from 'react'
import { element } from '../ui-actions.ts'
import { createWidgetRoot, mountWidget, renderNow } from './roots.tsx'

export interface ConsoleInput {
  /** The native field inside the widget. The kit makes another one when the system wishes for less motion. */
  readonly input: HTMLInputElement
  /** Fires no event. */
  setValue(text: string): void
}

export function renderConsoleInput(host: HTMLElement, props: InputProps): ConsoleInput {
  const field = (text: string) => (
    <Input {...props} value={text} onInput={event => setValue(event.currentTarget.value)} />
  )
  const render = mountWidget(host, field(''))
  const setValue = (text: string) => render(field(text))
  return {
    get input() {
      return host.querySelector('input')!
    },
    setValue,
  }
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
