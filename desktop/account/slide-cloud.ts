// Copies of documents in the account's cloud: listed, sent, brought to this computer and deleted. One at a time.
import type { SlideCloudInspection, SlideCloudList } from '../../common/account-records.ts'
import type { LibraryHandle } from '../../common/storage-types.ts'
import { fieldsOf } from '../../common/unchecked.ts'
import type { AccountClient, TransferSession } from './account-client.ts'
import { downloadDeck } from './slide-cloud/download.ts'
import { readDocuments } from './slide-cloud/journey.ts'
import { isDeleted, listLinks, newLink, readDeck, readLink } from './slide-cloud/links.ts'
import { createManifest, uploadDeck } from './slide-cloud/upload.ts'
import { type CloudDeck, uuid } from './slide-cloud-format.ts'

export type SlideCloud = (action: unknown, data?: unknown) => Promise<unknown>

export function createDesktopSlideCloud(
  library: LibraryHandle,
  account: Pick<AccountClient, 'backupSession'>,
  report: (text: string) => void = () => {},
): SlideCloud {
  // One flag for all actions of this instance: even a list is refused during a transfer.
  let isBusy = false

  // The form of the id is checked before the library is asked. The deck returned is the one that
  // inspect and upload go on to use, so they needn't read it again.
  function checkDeck(deckId: unknown): { deckId: string; deck: CloudDeck } {
    if (!uuid(deckId)) throw new Error('本机文档编号无效。')
    const deck = readDeck(library, deckId)
    if (!deck) throw new Error('请先将幻灯片保存到本机。PDF 原文件请先转换为可编辑文档。')
    if (isDeleted(library, deckId)) throw new Error('这份本机文档已删除。')
    return { deckId, deck }
  }

  async function list({ control, accountId, accountLabel }: TransferSession): Promise<SlideCloudList> {
    const answer = await control('')
    const documents = readDocuments(answer)
    const links = await listLinks(library, accountId, documents)
    // The checked documents come after the spread and so replace those of the raw answer.
    return { ...(answer as object), documents, accountId, accountLabel, links }
  }

  function inspect({ accountId, accountLabel }: TransferSession, id: unknown): SlideCloudInspection {
    const { deckId, deck } = checkDeck(id)
    // A document without a link gets a new one for the calculation only. Nothing is stored, and
    // its version 0 makes linked false.
    const link = readLink(library, accountId, deckId) ?? newLink()
    const { manifest, bytes } = createManifest(library, deck, link)
    const { title, slides } = manifest.document as { title: string; slides: unknown[] }
    const revision = String(deck.revision)
    return { accountId, accountLabel, revision, title, pages: slides.length, bytes, linked: link.version !== 0 }
  }

  async function perform(action: unknown, data: Record<string, unknown>): Promise<unknown> {
    // The session is taken once and serves the whole action, which ties it to one account from
    // start to end.
    const session = await account.backupSession('slide-cloud')
    const { id, version, title } = data
    if (action === 'list') return list(session)
    if (action === 'inspect') return inspect(session, data.deckId)
    if (action === 'download') return downloadDeck({ library, session, report, id, version, title })
    // Links in the library are left alone; the next list shows the state of those that pointed to
    // the document.
    if (action === 'delete') return session.control('delete', { id, version })
    if (action !== 'upload') throw new Error('无效的文档操作。')

    const { deckId, deck } = checkDeck(data.deckId)
    // A caller that names no revision accepts the present one. With 'older' given and 'first'
    // stored, the upload stops before anything is sent.
    const { expectedRevision = deck.revision } = data
    if (expectedRevision !== deck.revision) throw new Error('文档已修改，请重新确认后上传。')
    return uploadDeck({ library, session, report, deckId, deck, fork: data.fork === true })
  }

  return async (action, data) => {
    // No await lies between the test and the setting of the flag, so two calls can't both get
    // through.
    if (isBusy) throw new Error('已有文档传输正在处理，请稍候。')
    isBusy = true
    try {
      // The await is needed: a bare return would run the finally block at once and admit a second
      // transfer during the first. Unusable data fails inside the try as well, so the flag is
      // cleared then too.
      return await perform(action, fieldsOf(data))
    } finally {
      isBusy = false
    }
  }
}
