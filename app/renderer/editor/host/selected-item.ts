import { findClipOnLayers, type Layer, type TimelineItem } from '@kavrix/editor-document'

import type { EditorHost } from './editor-host.ts'

type Selecting = Pick<EditorHost, 'project' | 'selection'>

export function selectedIdsOf({ selection }: Pick<Selecting, 'selection'>): readonly string[] {
  return selection.kind === 'items' ? selection.ids : []
}

/** The item and its row, when it alone is selected and lies in no group. */
export function singleSelectedItem(
  host: Selecting,
): { layer: Layer; item: TimelineItem } | undefined {
  const [id, ...others] = selectedIdsOf(host)
  return id === undefined || others.length > 0 ? undefined : findClipOnLayers(host.project, id)
}
