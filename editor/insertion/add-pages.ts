// The panel that makes pages from content: which source is chosen, and what of it shows.

import { t } from '../../common/i18n.ts'
import { $ } from '../../common/ui-actions.ts'
import { session } from '../given.ts'
import { showTools } from '../inspector/modes.ts'
import { pageBeforeNext } from '../pages/insert-pages.ts'
import { hideDeckAdd, hideInsertPanel, hideOutline } from './hide-panels.ts'

interface FileSource {
  heading: string
  description: string
  /** The upload widget follows it. */
  button: string
}

const fileSources: Readonly<Record<string, FileSource>> = {
  picture: {
    heading: '添加图片页',
    description: '支持 PNG、JPEG、WebP。可多选，每张图片生成一页。',
    button: '#slide-insert-picture-button',
  },
  video: {
    heading: '添加视频页',
    description: '支持 MP4、WebM。可多选，每个视频生成一页。',
    button: '#slide-insert-video-button',
  },
  audio: {
    heading: '添加音频页',
    description: '支持 MP3、WAV、M4A、OGG 等音频。可多选，每份音频生成一页。',
    button: '#slide-insert-audio-button',
  },
}

const canvasModes: ReadonlySet<string | undefined> = new Set(['resource', 'notes', 'animation'])

const findSources = () => [...document.querySelectorAll<HTMLElement>('.slide-page-sources > button')]

function closeChoices(): void {
  hideInsertPanel()
  hideOutline()
}

/** The current page may have changed. */
export function syncContext(): void {
  if ($('#slide-deck-add-panel').hidden) return
  const isOtherGroup = session.viewingGroupPages && (session.slide()?.groupId ?? '') !== session.selectedGroup
  $('#slide-deck-add-context').textContent = isOtherGroup
    ? t('选择内容来源，新页面将添加到当前分组。')
    : t('选择内容来源，新页面将插入第 {0} 页之后。', [pageBeforeNext() + 1])
}

export function showDeckAdd(): void {
  const panel = $('#slide-deck-add-panel')
  // These go with the canvas, which the panel covers: what is added to the page meanwhile would not be seen.
  if (canvasModes.has($('#slide-editor').dataset.inspector)) showTools('text')
  panel.hidden = false
  $('#slide-deck-add').ariaExpanded = 'true'
  syncContext()
  // It would lie over what can be chosen.
  session.report('')
  panel.scrollTop = 0
}

/** Marks the button of the source, or none. The panel for files shows only for theirs. */
export function chooseSource(chosen?: HTMLElement): void {
  for (const source of findSources()) {
    source.classList.toggle('source-selected', source === chosen)
    source.ariaPressed = String(source === chosen)
  }
  const files = fileSources[chosen?.dataset.pageSource ?? '']
  $('#slide-page-media-panel').hidden = !files
  if (!files) return
  closeChoices()
  $('#slide-page-media-heading').textContent = t(files.heading)
  $('#slide-page-media-description').textContent = t(files.description)
  for (const { button } of Object.values(fileSources)) $(button).hidden = button !== files.button
}

function leave(): void {
  closeChoices()
  hideDeckAdd()
  session.focus(document.querySelector('.slide-page-create-layout'))
}

export function setupAddPages(): void {
  const panel = $('#slide-deck-add-panel')
  const trigger = $('#slide-deck-add')
  const heading = $('#slide-deck-add-heading')

  $('.slide-page-sources').addEventListener('click', ({ target }) => {
    const source = findSources().find(each => target instanceof Node && each.contains(target))
    if (!source || !session.isReady()) return
    session.report('')
    // A second press on the outline has closed it.
    chooseSource(source.ariaExpanded === 'false' ? undefined : source)
  })
  trigger.addEventListener('click', () => {
    if (!session.isReady()) return
    showDeckAdd()
    if ($('#slide-outline-panel').hidden) chooseSource($('[data-page-source="picture"]'))
    heading.focus({ preventScroll: true })
  })
  $('#slide-insert-new-pages').addEventListener('click', () => trigger.click())
  $('#slide-deck-add-close').addEventListener('click', leave)
  // What is open inside has closed itself and kept the key.
  panel.addEventListener('keydown', event => {
    if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing || session.busy) return
    event.preventDefault()
    event.stopPropagation()
    leave()
  })
  for (const area of [panel, $('#slide-rich-toolbar')]) {
    area.addEventListener('click', ({ target }) => {
      if (!session.busy && target instanceof Element && target.closest('.file-upload-control')) closeChoices()
    })
  }
}
