// The drawer's layout record: its widths and the collapsed state that a wide console remembers.
import { localState, readLocal } from '../../common/storage.ts'
import { fieldsOf } from '../../common/unchecked.ts'
import type { DrawerDensity, MonitorSettings } from '../state.ts'

const layoutKey = 'hanxing-workbench-layout-v1'

const drawerWidth = { min: 260, max: 640 }
export const defaultWidths: Record<DrawerDensity, number> = { compact: 300, comfortable: 400 }

function readWidth(layout: unknown): { width?: number } {
  const { width } = fieldsOf(layout)
  if (typeof width !== 'number' || !Number.isFinite(width)) return {}
  return { width: Math.min(drawerWidth.max, Math.max(drawerWidth.min, width)) }
}

export function readDrawerLayout(): MonitorSettings {
  const saved = fieldsOf(readLocal<unknown>(layoutKey, null))
  const layouts = fieldsOf(saved.layouts)
  return {
    collapsed: saved.collapsed === true,
    mode: 'comfortable',
    layouts: { compact: readWidth(layouts.compact), comfortable: readWidth(layouts.comfortable) },
  }
}

export function saveDrawerLayout(settings: MonitorSettings): void {
  try {
    localState.setItem(layoutKey, JSON.stringify(settings))
  } catch {
    // Not saved: the layout lasts until the page is closed.
  }
}

/** The width for a wish in pixels, in a window of that inner width. */
export function fittingWidth(width: number, windowWidth: number): number {
  const available = windowWidth - 32
  return Math.max(Math.min(drawerWidth.min, available), Math.min(drawerWidth.max, available, width))
}
