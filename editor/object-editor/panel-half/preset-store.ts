// The named looks that the operator keeps for objects of any document: one list on this computer.

import { t } from '../../../common/i18n.ts'
import { localState } from '../../../common/storage.ts'
import type { ObjectStyle } from '../../slide-object-style.ts'

const presetsKey = 'hanxing-slide-object-presets-v1'
export const presetLimit = 40
const kinds: readonly unknown[] = ['text', 'shape', 'image']

export interface ObjectPreset extends ObjectStyle {
  id: string
  name: string
}

function isPreset(entry: unknown): entry is ObjectPreset {
  const { id, name, kind } = Object(entry)
  return typeof id === 'string' && typeof name === 'string' && kinds.includes(kind)
}

/** Fails on a damaged list, which must not be written over. */
export function readPresets(): ObjectPreset[] {
  const stored: unknown = JSON.parse(localState.getItem(presetsKey) ?? '[]')
  if (!Array.isArray(stored)) throw new Error(t('样式库格式有误。'))
  return stored.filter(isPreset).slice(0, presetLimit)
}

export const writePresets = (presets: readonly ObjectPreset[]): void =>
  localState.setItem(presetsKey, JSON.stringify(presets))
