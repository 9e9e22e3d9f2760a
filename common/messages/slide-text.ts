// The names of the fonts that slides offer. Fonts that projected text offers too have their rows there.
import type { MessageRows } from '../message-rows.ts'

export const slideTextMessages: MessageRows = {
  跟随模板: ['跟隨範本', 'Same as template', '템플릿에 맞춤'],
  中文字体: ['中文字型', 'Chinese fonts', '중국어 글꼴'],
  西文字体: ['西文字型', 'Latin fonts', '라틴 글꼴'],
  等线: ['等線', 'DengXian', 'DengXian'],
  思源黑体: ['思源黑體', 'Source Han Sans', '본고딕'],
  'Inter / 无衬线': ['Inter / 無襯線', 'Inter / sans serif', 'Inter / 산세리프'],
}
