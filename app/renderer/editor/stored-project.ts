import type { Composition } from '@kavrix/editor-document'

/** A project in the older editor's format that carries a preset's rows through the importer. */
export function storedProjectOf({ display, timeline }: Composition, layers: readonly object[]) {
  return {
    display: { width: display.width, height: display.height, backgroundColor: '#000000' },
    timeline: { fps: timeline.fps, layers },
  }
}
