/*
 * Shows one preset as a tile that can be pressed or dragged. Its picture gives way to a playing
 * video while the pointer is over it, if the panel asks for that and the preset has one.
 */
import { useState } from 'react'

import { NamedTile, TilePicture } from '../parts/index.ts'
import type { PresetItem } from './preset-items.ts'

export type TileTraits = { dragType: string; playsOnHover?: boolean; selectedText?: string }

type PresetTileProps = TileTraits & {
  preset: PresetItem
  isSelected: boolean
  onSelect: () => void
}

export function PresetTile({ preset, isSelected, onSelect, ...traits }: PresetTileProps) {
  const [isHovered, setHovered] = useState(false)
  // Without playsOnHover this is false or undefined, and spreading that adds no handlers.
  const hover = traits.playsOnHover && {
    onPointerEnter: () => setHovered(true),
    onPointerLeave: () => setHovered(false),
  }
  return (
    <NamedTile
      name={preset.name}
      isPressed={isSelected}
      draggable
      onDragStart={({ dataTransfer }) => {
        // The whole preset travels as JSON under the panel's own drag type; whoever takes the drop
        // has to parse and check it.
        dataTransfer.setData(traits.dragType, JSON.stringify(preset))
        dataTransfer.effectAllowed = 'copy'
      }}
      onClick={onSelect}
      {...hover}
    >
      <TilePicture src={preset.thumbnailPreviewUrl} />
      {isHovered && preset.videoPreviewUrl && (
        <video
          src={preset.videoPreviewUrl}
          className="object-cover"
          autoPlay
          muted
          loop
          playsInline
        />
      )}
      {isSelected && traits.selectedText && (
        <span className="grid place-items-center bg-black/45 text-caption-highlight text-white">
          {traits.selectedText}
        </span>
      )}
    </NamedTile>
  )
}
