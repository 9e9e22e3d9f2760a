// Proves that a page can be shown, before it is needed.

import { t } from '../../common/i18n.ts'

/** Fails with the reason, also when `signal` ends the check. */
export async function checkPresentation(
  _deckId: string,
  _page: number,
  _signal: AbortSignal,
  _options: { revision?: string; checkMedia?: boolean; mediaIndex?: number } = {},
): Promise<void> {
  throw new Error(t('演示文件已不在文件列表中。'))
}
