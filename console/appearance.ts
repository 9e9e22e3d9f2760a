// The console's interface zoom and its light or dark appearance, with their settings in the menu.
import { t } from '../common/i18n.ts'
import { localState, readLocal } from '../common/storage.ts'
import { $, showFeedback } from '../common/ui-actions.ts'
import { syncConsoleNavigation } from './navigation.ts'

const zoomKey = 'hanxing-console-zoom-v1'
const zoomRange = { min: 80, normal: 100, max: 150, step: 10 }

const appearanceKey = 'hanxing-console-appearance-v1'
/** In `localStorage`, where the next start finds it before any module has loaded. */
const mirrorKey = 'velarion-console-appearance'

let consoleZoom = zoomRange.normal

function validZoom(size: unknown): number {
  const { min, normal, max, step } = zoomRange
  return typeof size === 'number' && size >= min && size <= max && size % step === 0 ? size : normal
}

/** Applies a zoom without saving it. */
function setConsoleZoom(size: unknown): void {
  consoleZoom = validZoom(size)
  window.consoleWindowControl.setZoom(consoleZoom)
  const reset = $('#console-zoom-reset')
  const text = `${consoleZoom}%`
  reset.textContent = text
  reset.ariaLabel = t('当前界面缩放 {0}，恢复到 100%', [text])
  $<HTMLButtonElement>('#console-zoom-out').disabled = consoleZoom === zoomRange.min
  $<HTMLButtonElement>('#console-zoom-in').disabled = consoleZoom === zoomRange.max
  syncConsoleNavigation()
}

function saveConsoleZoom(size: number): void {
  setConsoleZoom(size)
  try {
    localState.setItem(zoomKey, String(consoleZoom))
  } catch {
    // Not saved: the zoom lasts until the page is closed.
  }
}

export function setupConsoleZoom(): void {
  const steps = { 'console-zoom-out': -zoomRange.step, 'console-zoom-in': zoomRange.step }
  for (const [id, step] of Object.entries(steps)) {
    $(`#${id}`).addEventListener('click', () => saveConsoleZoom(consoleZoom + step))
  }
  $('#console-zoom-reset').addEventListener('click', () => saveConsoleZoom(zoomRange.normal))
  setConsoleZoom(readLocal<unknown>(zoomKey, zoomRange.normal))
}

function applyAppearance(value: string | null, cache = true): void {
  const appearance = value === 'dark' ? 'dark' : 'light'
  const root = document.documentElement
  root.dataset.appearance = appearance
  $<HTMLMetaElement>('meta[name="theme-color"]').content = getComputedStyle(root).getPropertyValue('--toolbar').trim()
  for (const radio of document.querySelectorAll<HTMLInputElement>('input[name="console-appearance"]')) {
    radio.checked = radio.value === appearance
  }
  if (!cache) return
  try {
    localStorage.setItem(mirrorKey, appearance)
  } catch {
    // Only the first paint of the next start depends on it.
  }
}

export function setupAppearance(): void {
  applyAppearance(localState.getItem(appearanceKey))
  const feedback = $('#console-appearance-feedback')
  $('#console-appearance').addEventListener('change', event => {
    const radio = event.target
    if (!(radio instanceof HTMLInputElement) || radio.name !== 'console-appearance' || !radio.checked) return
    try {
      localState.setItem(appearanceKey, radio.value)
    } catch {
      applyAppearance(localState.getItem(appearanceKey))
      showFeedback(feedback, t('外观设置保存失败，请重试。'))
      return
    }
    applyAppearance(radio.value)
    showFeedback(feedback)
  })
  window.addEventListener('storage', ({ key, storageArea, newValue }) => {
    if (key !== mirrorKey || storageArea !== localStorage) return
    // An event that a later change has overtaken would bring the old appearance back.
    if (newValue === localStorage.getItem(mirrorKey)) applyAppearance(newValue, false)
  })
}
