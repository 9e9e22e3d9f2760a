// The console's control that changes the interface language, which takes a reload of the page.
import { type Language, languageById, languageKey, languageMirrorKey, languages, systemLanguage } from './languages.ts'
import { uiHTML } from './markup.ts'
import { getLanguage, interfaceErrorMessage, languageTraits, pageLocale, t } from './translate.ts'

/** Each also in its own words: whoever has got into a foreign language finds the way back. */
function languageOptions(): HTMLOptionElement[] {
  const { id: current, readsChinese } = languageTraits()
  return languages.map(({ id, name, label }) => {
    // An English page lists 'English' alone but 'Korean · 한국어'; a reader of Chinese gets each name
    // as it is.
    const isNamed = readsChinese || id === current
    const option = new Option(isNamed ? name : `${t(label)} · ${name}`, id)
    option.lang = readsChinese ? id : current
    return option
  })
}

/** A film behind the words of a preview moves by itself, and nobody could pause it. */
const players = 'audio, video:not([aria-hidden="true"])'

const mediaPlays = () =>
  [...document.querySelectorAll<HTMLMediaElement>(players)].some(media => !media.paused && !media.ended)

/** Whoever can't read the page finds the own language by its name. */
function offerButton(language: Language): HTMLButtonElement {
  const offer = document.createElement('button')
  offer.id = 'ui-language-offer'
  offer.type = 'button'
  offer.lang = language
  offer.textContent = languageById(language).name
  // On a page without #console-settings the button is created but never attached.
  document.querySelector('#console-settings')?.before(offer)
  return offer
}

/**
 * Storage may refuse a write, for instance when it is full; that must not stop the setup or a
 * change of language.
 */
function mirrorLanguage(language: string): void {
  try {
    localStorage.setItem(languageMirrorKey, language)
  } catch {
    // Only the first paint of the next start depends on it.
  }
}

/**
 * Call it once for a page, after the language is initialized: the texts are translated while the
 * elements are built and are not renewed before the reload. The page must have
 * #console-appearance, because the button is looked up right after it is placed there.
 */
export function setupLanguageSwitcher(preferences: Pick<Storage, 'getItem' | 'setItem'>): void {
  mirrorLanguage(getLanguage())
  const opener = document.createElement('template')
  opener.innerHTML = uiHTML`<button id="ui-language-button" type="button" aria-haspopup="dialog" data-action-icon="globe">界面语言</button>`
  document.querySelector('#console-appearance')?.before(opener.content)

  const dialog = document.createElement('dialog')
  dialog.id = 'ui-language-dialog'
  dialog.setAttribute('aria-labelledby', 'ui-language-title')
  dialog.innerHTML = uiHTML`<form>
<header>
<h2 id="ui-language-title">界面语言</h2>
<button id="ui-language-close" class="icon-only" type="button" aria-label="关闭" title="关闭"><span data-icon="close"></span></button>
</header>
<div class="dialog-body">
<label class="field"><span>选择语言</span><select id="ui-language-select" data-compact-select></select></label>
<p>应用后重新载入操作台，幻灯片会保存为草稿。新查找的经文默认使用对应语言的译本；已有文档、歌词和上屏经文保留原文。</p>
</div>
<footer>
<p id="ui-language-feedback" role="status" data-feedback></p>
<button id="ui-language-cancel" type="button">取消</button>
<button id="ui-language-apply" class="primary" type="submit">应用语言</button>
</footer>
</form>`
  document.body.append(dialog)

  // Searches the whole document, so the dialog has to be appended first.
  const part = <T extends HTMLElement>(name: string) => document.querySelector<T>(`#ui-language-${name}`)!
  const select = part<HTMLSelectElement>('select')
  const apply = part<HTMLButtonElement>('apply')
  const showFailure = (text: string) => {
    part('feedback').textContent = text
    // An empty text also gives an empty state, which clears the mark of an earlier failure.
    part('feedback').dataset.feedback = text && 'error'
  }
  select.append(...languageOptions())

  // Clears what an earlier attempt left behind, including the disabled apply button.
  function open(language: Language): void {
    select.value = language
    apply.disabled = false
    showFailure('')
    dialog.showModal()
    select.focus()
  }
  part('button').addEventListener('click', () => open(getLanguage()))

  // Only a missing entry leads to an offer; any stored choice, even of the language in use, ends
  // it.
  const wanted = preferences.getItem(languageKey) === null ? systemLanguage(navigator.languages) : undefined
  const offer = wanted && wanted !== getLanguage() ? offerButton(wanted) : undefined
  offer?.addEventListener('click', () => {
    // The offer takes the same way as a choice by hand, so a refusal finds the dialog open to show
    // it.
    open(wanted!)
    dialog.querySelector('form')!.requestSubmit()
  })
  for (const name of ['cancel', 'close']) part(name).addEventListener('click', () => dialog.close())

  // The order matters: first the check, then the saves, then the stored choice and the reload.
  // Whatever throws on the way leaves the rest undone and is shown by the submit handler.
  async function changeLanguage(language: string): Promise<void> {
    if (document.body.classList.contains('scene-active') || mediaPlays()) {
      // The Chinese text is a key here and is translated when the failure is shown.
      throw new Error('请先结束现场或暂停播放，再切换语言。')
    }
    // One save after the other; the first that fails ends the loop.
    for (const save of pageLocale().beforeReload) await save()
    // Cancelled while the work was being saved: the language stays.
    if (!dialog.open) return
    preferences.setItem(languageKey, language)
    mirrorLanguage(language)
    location.reload()
  }

  dialog.querySelector('form')!.addEventListener('submit', async event => {
    event.preventDefault()
    // Keeps a second submit from starting while the saves are still running.
    apply.disabled = true
    showFailure('')
    try {
      // Without `await` here, a rejected change would escape the catch below.
      if (select.value !== getLanguage()) return await changeLanguage(select.value)
      // Staying with the present language answers the offer too; unless it is stored, the offer
      // would return at the next start.
      if (offer?.isConnected) preferences.setItem(languageKey, select.value)
      offer?.remove()
      dialog.close()
    } catch (error) {
      showFailure(interfaceErrorMessage(error, '语言设置保存失败，请重试。'))
      // After a failure the user can try again without reopening the dialog.
      apply.disabled = false
    }
  })
}
