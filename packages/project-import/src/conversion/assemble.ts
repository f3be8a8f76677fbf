/*
 * Puts the converted rows together as a `Composition` and separates the clips that must be drawn
 * over captions. `liftTransitionClips` returns new rows for those clips, which the caller can pass
 * on as `layersAboveCaptions`. Both steps change the given layers in place.
 */
import type { Composition, Layer, TimelineItem } from '@kavrix/editor-document'

import { PROJECT_OWNER_ID } from '../palette/index.ts'
import type { ConversionState } from './conversion-state.ts'
import { hasFlag } from './saved-rows.ts'

export function isTransitionItem({ clipsById }: ConversionState, item: TimelineItem): boolean {
  const placed = clipsById.get(item.id)
  return placed !== undefined && hasFlag(placed.clip, 'isTransitionClip')
}

/** Takes the clips that cover a cut out of their rows, into rows that are drawn over captions. */
export function liftTransitionClips(state: ConversionState, layers: readonly Layer[]): Layer[] {
  return layers.flatMap((layer) => {
    // A group without items is absent from the result, hence the default: a row whose clips are
    // all lifted stays, with an empty list.
    const { lifted, kept = [] } = Object.groupBy(layer.clips, (item) =>
      isTransitionItem(state, item) ? 'lifted' : 'kept',
    )
    if (!lifted) return []
    layer.clips = kept
    return [{ ...layer, id: `${layer.id}:above-captions`, clips: lifted }]
  })
}

export function assembleComposition(
  state: ConversionState,
  layers: Layer[],
  layersAboveCaptions: Layer[],
  mainLayer: Layer | undefined,
): Composition {
  for (const layer of [...layers, ...layersAboveCaptions]) {
    // The main row is recognized by identity, so `mainLayer` must be the very object in `layers`,
    // not a copy. Without a main row, all clips lose their backdrops.
    if (layer !== mainLayer) removeBackdrops(state, layer)
  }
  const backdrop = state.backdrops.get(PROJECT_OWNER_ID)
  return {
    display: state.display,
    timeline: {
      fps: state.fps,
      gain: state.gain,
      ...(mainLayer && { mainLayerId: mainLayer.id }),
      ...(backdrop && { backdrop }),
      ...(layersAboveCaptions.length > 0 && { layersAboveCaptions }),
      layers,
    },
  }
}

function removeBackdrops({ report }: ConversionState, layer: Layer): void {
  for (const item of layer.clips) {
    if (!('backdrop' in item) || !item.backdrop) continue
    report({
      code: 'scene-backdrop-off-main-track',
      path: `clips.${item.id}`,
      message:
        'Saved scene ownership requires a non-ripple scene role; source intervals are retained and native main-only ownership is not relaxed',
      details: { clipId: item.id, kind: item.backdrop.kind },
    })
    delete item.backdrop
  }
}
