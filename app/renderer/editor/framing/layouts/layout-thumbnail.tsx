/*
 * Draws a layout as an SVG in canvas pixels, widened by a gutter on all sides. The shots are
 * painted in table order, each covering what lies beneath its box before its own tint and figure
 * go on top, so overlaps look as they do in the layout.
 */
import { type ComponentProps, useId } from 'react'

import { type FramingLayout, LAYOUT_CANVAS, type LayoutShot } from './layout-table.ts'

const SHOT_COLOUR_COUNT = 4

/** A shot keeps its colour from the thumbnail to the source editor. */
export function shotColourOf(shotIndex: number): string {
  // The colours repeat after four: index 3 gives colour 4, and index 4 gives colour 1 again.
  return `var(--color-framing-${(shotIndex % SHOT_COLOUR_COUNT) + 1})`
}

/** In pixels of the layout canvas. */
const GUTTER = 18
const CORNER = 44

export type LayoutThumbnailProps = ComponentProps<'svg'> & { layout: FramingLayout }

/** A layout at a glance: a person in the shots meant for a face, a landscape in the others. */
export function LayoutThumbnail({ layout, ...rest }: LayoutThumbnailProps) {
  const { width, height } = LAYOUT_CANVAS
  return (
    <svg
      aria-hidden
      viewBox={`${-GUTTER} ${-GUTTER} ${width + 2 * GUTTER} ${height + 2 * GUTTER}`}
      preserveAspectRatio="xMidYMid slice"
      {...rest}
    >
      <rect x="-50%" y="-50%" width="200%" height="200%" fill="var(--color-layout-frame)" />
      {layout.backgroundBlur !== undefined && (
        <rect x="-50%" y="-50%" width="200%" height="200%" fill={shotColourOf(0)} opacity={0.08} />
      )}
      {layout.shots.map((shot, index) => (
        <ShotPicture key={shot.id} shot={shot} colour={shotColourOf(index)} />
      ))}
    </svg>
  )
}

function ShotPicture({ shot, colour }: { shot: LayoutShot; colour: string }) {
  // Ids are shared by the whole page, and many shots are drawn at once, so each clip path needs
  // its own.
  const clipId = useId()
  const [x, y, width, height] = shot.box
  // The inset leaves 36 pixels between touching shots. The frame-coloured stroke, as wide as two
  // gutters, reaches back out to the edge of the box.
  const inner = {
    x: x + GUTTER,
    y: y + GUTTER,
    width: width - 2 * GUTTER,
    height: height - 2 * GUTTER,
    rx: CORNER,
  }
  // Figures are drawn in hundredths of the shorter side, from the middle of the bottom edge: 9.6
  // pixels a unit in a box of 1080 by 960.
  const unit = Math.min(width, height) / 100
  return (
    <g>
      <clipPath id={clipId}>
        <rect {...inner} />
      </clipPath>
      <rect
        {...inner}
        fill="var(--color-layout-frame)"
        stroke="var(--color-layout-frame)"
        strokeWidth={2 * GUTTER}
      />
      <rect {...inner} fill={colour} opacity={0.3} />
      <g clipPath={`url(#${clipId})`} fill={colour} opacity={0.7}>
        <g transform={`translate(${x + width / 2} ${y + height}) scale(${unit})`}>
          <circle {...(shot.showsFace ? { cy: -58, r: 16 } : { cx: 24, cy: -72, r: 8 })} />
          <path
            d={
              shot.showsFace
                ? 'M-33 0a33 36 0 0 1 66 0z'
                : 'M-140 0v-14l50-20 32 16 40-40 34 36 18-16 36 24 30-18 40 18v14z'
            }
          />
        </g>
      </g>
    </g>
  )
}
