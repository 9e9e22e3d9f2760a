// The message table: for each simplified-Chinese text its three translations.
// The rows lie in one file for each area, so that every area keeps its own.
import type { MessageRows } from './message-rows.ts'
import { accountMessages } from './messages/account.ts'
import { assistantLibraryMessages } from './messages/assistant-library.ts'
import { assistantListMessages } from './messages/assistant-list.ts'
import { assistantLiveMessages } from './messages/assistant-live.ts'
import { assistantPanelMessages } from './messages/assistant-panel.ts'
import { assistantReadinessMessages } from './messages/assistant-readiness.ts'
import { assistantRowMessages } from './messages/assistant-rows.ts'
import { boothMessages } from './messages/booth.ts'
import { consoleMessages } from './messages/console.ts'
import { countdownMessages } from './messages/countdowns.ts'
import { documentTransferMessages } from './messages/document-transfers.ts'
import { editorContentMessages } from './messages/editor-content.ts'
import { editorObjectMessages } from './messages/editor-objects.ts'
import { editorPageMessages } from './messages/editor-pages.ts'
import { editorWidgetMessages } from './messages/editor-widgets.ts'
import { fileLibraryMessages } from './messages/file-library.ts'
import { flowBundleMessages } from './messages/flow-bundles.ts'
import { flowManagerMessages } from './messages/flow-manager.ts'
import { hostMessages } from './messages/host.ts'
import { hymnEditingMessages } from './messages/hymn-editing.ts'
import { hymnImportMessages } from './messages/hymn-import.ts'
import { hymnLiveMessages } from './messages/hymn-live.ts'
import { hymnMessages } from './messages/hymns.ts'
import { importMessages } from './messages/import.ts'
import { libraryMessages } from './messages/library.ts'
import { mediaMessages } from './messages/media.ts'
import { nativeShowMessages } from './messages/native-show.ts'
import { outputMessages } from './messages/output.ts'
import { outputExtrasMessages } from './messages/output-extras.ts'
import { pageMessages } from './messages/pages.ts'
import { pdfPageMessages } from './messages/pdf-pages.ts'
import { pptxImportMessages } from './messages/pptx-import.ts'
import { presentationPageMessages } from './messages/presentation-pages.ts'
import { presentationMessages } from './messages/presentations.ts'
import { reminderMessages } from './messages/reminders.ts'
import { scriptureMessages } from './messages/scripture.ts'
import { scripturePanelMessages } from './messages/scripture-panel.ts'
import { serviceAnswerMessages } from './messages/service-answers.ts'
import { slideCloudMessages } from './messages/slide-cloud.ts'
import { slideDataMessages } from './messages/slide-data.ts'
import { slideDrawingMessages } from './messages/slide-drawing.ts'
import { slideLookMessages } from './messages/slide-look.ts'
import { slideModelMessages } from './messages/slide-model.ts'
import { slideTextMessages } from './messages/slide-text.ts'
import { stageMessages } from './messages/stage.ts'
import { supportMessages } from './messages/support.ts'
import { videoMessages } from './messages/video.ts'
import { widgetMessages } from './messages/widgets.ts'

/**
 * The area tables become one object, keyed by the simplified text; a row holds traditional
 * Chinese, English and Korean in that order. A new area needs both its import and its spread here,
 * or its rows are never found. Where two areas have the same key, the one spread later wins
 * without a warning; the test of this table demands equal rows for such keys, so the order of the
 * spreads makes no difference. Because this is an ordinary object, it also inherits names such as
 * 'constructor': look keys up as own properties, as the test does with Object.hasOwn.
 */
export const messages: MessageRows = {
  ...consoleMessages,
  ...hostMessages,
  ...libraryMessages,
  ...scriptureMessages,
  ...scripturePanelMessages,
  ...stageMessages,
  ...nativeShowMessages,
  ...outputMessages,
  ...pageMessages,
  ...outputExtrasMessages,
  ...widgetMessages,
  ...serviceAnswerMessages,
  ...slideDataMessages,
  ...slideModelMessages,
  ...slideTextMessages,
  ...slideDrawingMessages,
  ...slideLookMessages,
  ...hymnMessages,
  ...hymnLiveMessages,
  ...hymnEditingMessages,
  ...hymnImportMessages,
  ...mediaMessages,
  ...videoMessages,
  ...countdownMessages,
  ...reminderMessages,
  ...presentationMessages,
  ...documentTransferMessages,
  ...presentationPageMessages,
  ...boothMessages,
  ...editorPageMessages,
  ...editorObjectMessages,
  ...editorContentMessages,
  ...editorWidgetMessages,
  ...importMessages,
  ...pdfPageMessages,
  ...pptxImportMessages,
  ...assistantPanelMessages,
  ...assistantListMessages,
  ...assistantLiveMessages,
  ...assistantRowMessages,
  ...assistantLibraryMessages,
  ...assistantReadinessMessages,
  ...flowManagerMessages,
  ...flowBundleMessages,
  ...accountMessages,
  ...fileLibraryMessages,
  ...slideCloudMessages,
  ...supportMessages,
}
