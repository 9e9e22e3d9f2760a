// Tables and charts on pages.
import type { MessageRows } from '../message-rows.ts'

/**
 * Each key is the Simplified Chinese text itself, and its row holds Traditional Chinese, English
 * and Korean, in that order.
 */
export const slideDataMessages: MessageRows = {
  简洁网格: ['簡潔格線', 'Simple grid', '간결한 격자'],
  浅蓝条纹: ['淺藍條紋', 'Light blue stripes', '연파랑 줄무늬'],
  深蓝表头: ['深藍標題列', 'Navy header', '남색 머리글'],
  灰白条纹: ['灰白條紋', 'Gray stripes', '회색 줄무늬'],
  暖色分隔: ['暖色分隔線', 'Warm dividers', '따뜻한 구분선'],
  无边框: ['無框線', 'No borders', '테두리 없음'],
}
