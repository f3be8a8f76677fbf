/*
 * Fills the minimap bar with thumbnails of the main row's videos and GIFs. The bar width decides
 * the number of slots, `minimapThumbnailSlots` picks a clip and an offset for each, and slots
 * without a clip or a loaded asset stay blank.
 */
import { type GifClip, mainLayerOf, type VideoClip } from '@kavrix/editor-document'
import { memo, useMemo } from 'react'

import { useTimeline } from '../state/index.ts'
import { ClipThumbnail, thumbnailTicksOf } from '../thumbnails/index.ts'
import { minimapThumbnailSlots } from './minimap-slots.ts'

export const MINIMAP_HEIGHT_PX = 25
const SLOT_PX = 32
const MOST_SLOTS = 80

const assetIdOf = (clip: VideoClip | GifClip) =>
  (clip.kind === 'video' ? clip.video : clip.gif).assetId

export const MinimapFilmstrip = memo(function MinimapFilmstrip(props: {
  barWidth: number
  contentDuration: number
}) {
  const { barWidth, contentDuration } = props
  const { project, editor } = useTimeline().host
  const { fps } = project.timeline
  const media = editor?.getMedia()
  const mainClips = mainLayerOf(project)?.clips
  // A bar of 640 px gets 20 slots. One of 3200 px would need 100, so it gets 80 wider ones of 40
  // px.
  const slotCount = Math.min(MOST_SLOTS, Math.ceil(barWidth / SLOT_PX))
  const slots = useMemo(() => {
    const clips = (mainClips ?? []).filter((clip) => clip.kind === 'video' || clip.kind === 'gif')
    return minimapThumbnailSlots(clips, contentDuration, slotCount)
  }, [mainClips, contentDuration, slotCount])
  const width = Math.ceil(barWidth / slotCount)
  return slots.map((slot, index) => {
    const asset = slot && media?.get(assetIdOf(slot.clip))
    if (!slot || !asset) return null
    // Widths round up, so neighbours may overlap by a pixel but leave no gap: 650 px in 21 slots
    // gives tiles of 31 px.
    const left = Math.round((index * barWidth) / slotCount)
    return (
      <ClipThumbnail
        key={index}
        id={`minimap:${index}`}
        {...{ editor, asset, fps, width }}
        clip={slot.clip}
        ticks={thumbnailTicksOf(slot.clip, slot.offset, fps)}
        place={Math.abs(left + width / 2 - barWidth / 2)}
        height={MINIMAP_HEIGHT_PX}
        className="pointer-events-none absolute top-0"
        style={{ left }}
      />
    )
  })
})
