// The panel that runs a file as PowerPoint's own show, on Windows. The host drives PowerPoint; here one command
// runs at a time.
import type { SlideShowAction } from '../common/bridge-api.ts'
import { interfaceErrorMessage, t } from '../common/i18n.ts'
import { followed, whenChanged } from '../common/signals.ts'
import { $, rememberFocus, setFeedbackState } from '../common/ui-actions.ts'

const show = followed({
  /** 0 while no show runs. */
  page: 0,
})

/** The output windows were shown again, or closed, which has ended it. */
export function endNativeShow(): void {
  show.page = 0
}

export const isNativeShowOpen = (): boolean => show.page > 0

type PanelAction = 'pick' | SlideShowAction

export function setupNativeShow(): void {
  const panel = $('#native-presentation')
  const pageField = $<HTMLInputElement>('#native-page')
  const nameLine = $('#native-name')
  const feedback = $('#native-feedback')
  const buttons = [...panel.querySelectorAll<HTMLButtonElement>('[data-native-action]')]
  const buttonFor = (action: PanelAction) => buttons.find(({ dataset }) => dataset.nativeAction === action)!

  let file = ''
  let isBusy = false

  function updateButtons(): void {
    for (const button of buttons) {
      const action = button.dataset.nativeAction as PanelAction
      const isOpen = action === 'pick' || (action === 'start' ? file !== '' : show.page > 0)
      button.disabled = isBusy || !isOpen
    }
  }

  async function pick(): Promise<void> {
    const name = await window.presentationControl.pick()
    if (!name) return
    file = name
    show.page = 0
    pageField.value = '1'
  }

  async function command(action: SlideShowAction): Promise<void> {
    // Commands without a page must not fail for what stands in its field.
    const wanted = pageField.validity.valid ? pageField.valueAsNumber : 1
    const shown = await window.presentationControl.command(action, wanted)
    // The output windows may have ended the show meanwhile; only a start begins a new one.
    if (action === 'start' || show.page > 0) show.page = shown
    if (show.page > 0) pageField.value = String(show.page)
  }

  async function run(action: PanelAction): Promise<void> {
    if ((action === 'start' || action === 'goto') && !pageField.reportValidity()) return
    const giveFocusBack = rememberFocus()
    isBusy = true
    updateButtons()
    setFeedbackState(feedback, '')
    try {
      await (action === 'pick' ? pick() : command(action))
      nameLine.textContent = file || t('请选择 PowerPoint 文件')
      nameLine.title = file
      setFeedbackState(feedback, show.page > 0 ? t('原生放映 · 第 {0} 页', [show.page]) : '')
    } catch (error) {
      setFeedbackState(feedback, interfaceErrorMessage(error), 'error')
    } finally {
      isBusy = false
      updateButtons()
      giveFocusBack(buttonFor('start'))
    }
  }

  panel.addEventListener('click', event => {
    const button = event.target instanceof Element && event.target.closest<HTMLElement>('[data-native-action]')
    if (!button) return
    // The page field sends its form by the Enter key; the page itself stays.
    event.preventDefault()
    void run(button.dataset.nativeAction as PanelAction)
  })

  whenChanged(
    () => show.page,
    page => {
      if (!page) setFeedbackState(feedback, '')
      updateButtons()
    },
  )
}
