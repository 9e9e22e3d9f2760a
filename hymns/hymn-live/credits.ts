// The dialog of the song's credits, which have a screen of their own together with its title.
import { t, uiHTML } from '../../common/i18n.ts'
import { localState } from '../../common/storage.ts'
import { $, element } from '../../common/ui-actions.ts'
import { isLyricCredit } from '../lyrics.ts'
import { creditsKey } from '../section-notes.ts'
import type { OpenDialog } from './dialog.ts'
import type { Draft } from './draft.ts'

/**
 * A click on the edit button fills a form from the draft's song, and saving writes the credits
 * both to local storage, under a key of their own for the song, and to the draft. The screens are
 * not touched from here. What save throws is caught and reported by the dialog, which then stays
 * open.
 */
const fields = () =>
  uiHTML(`<label class="field"><span>词曲作者、版权及来源</span>
      <textarea name="credits" rows="5" maxlength="2000" autofocus></textarea></label>
    <label class="check"><input type="checkbox" name="hideCreditLines">从歌词正文隐藏已识别的署名行</label>
    <p class="hymn-hint">只识别以“词：”“曲：”“版权：”等开头的行。署名保留在歌名页，确认后才更新大屏。</p>`)

export function setupCredits(draft: Draft, openDialog: OpenDialog): void {
  function save(text: string, hideCreditLines: boolean): void {
    // Thrown before anything is stored, so that storage and draft keep the former credits.
    if (hideCreditLines && !text) throw new Error(t('请先填写署名，或取消隐藏署名行。'))
    const lyricCredits = { text, hideCreditLines }
    localState.setItem(creditsKey(draft.song!.songId), JSON.stringify(lyricCredits))
    // The key lyricPage is present though undefined, which keeps the draft from searching for a
    // screen with the same words: the preview goes to the title page.
    draft.edit({ lyricCredits, lyricTitlePage: true, lyricPage: undefined })
  }

  $('#hymn-credits-edit').addEventListener('click', () => {
    const { song } = draft
    if (!song) return
    const body = element('div')
    body.innerHTML = fields()
    const text = body.querySelector('textarea')!
    const hides = body.querySelector('input')!
    const detected = song.sections.flatMap(({ lines }) => lines.filter(isLyricCredit))
    // Stored credits come first. Lines found in the words are a suggestion, offered again as long
    // as the stored text is empty.
    text.value = song.lyricCredits.text || detected.join('\n')
    hides.checked = song.lyricCredits.hideCreditLines
    // Read after the suggestion is filled in, so that the suggestion alone does not count as a
    // change.
    const former = text.value
    openDialog({
      title: t('歌名与署名'),
      body,
      isChanged: () => text.value !== former,
      save: () => save(text.value.trim(), hides.checked),
    })
  })
}
