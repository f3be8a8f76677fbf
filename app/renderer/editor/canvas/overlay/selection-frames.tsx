/*
 * Outlines the selected boxes and puts one frame with handles around those that can be edited. The
 * frame comes from frameOf, which the scale and rotate gestures use too, so the handles sit where
 * the gestures expect them. Nothing is changed here: a press on a handle goes to onPress with the
 * kind of handle and the unlocked boxes, and the angle reached comes back as a prop to be shown
 * above the frame.
 */
import { Fragment, type PointerEvent } from 'react'

import { cn } from '../../../design-system/index.ts'
import { type BoxPlace, boxStyleOf, type CanvasBox } from '../geometry/index.ts'
import { frameOf } from './gestures.ts'
import { rotationCursor } from './rotation-cursor.ts'

/**
 * For scaling, u and v name the corner that is dragged. For wrapping, side is -1 for the left edge
 * and 1 for the right.
 */
export type FrameHandle =
  | ({ kind: 'scale' } & BoxPlace)
  | { kind: 'wrap'; side: number }
  | { kind: 'rotate' }

/**
 * The angle is the way the corner faces on an unturned frame, in degrees clockwise from the top.
 * The frame's rotation is added to it for the rotation cursor, while the resize cursor stays the
 * same at any rotation.
 */
const resizeHandles = [
  { name: 'nw', u: -1, v: -1, angle: 315, cursor: 'nwse-resize' },
  { name: 'ne', u: 1, v: -1, angle: 45, cursor: 'nesw-resize' },
  { name: 'se', u: 1, v: 1, angle: 135, cursor: 'nwse-resize' },
  { name: 'sw', u: -1, v: 1, angle: 225, cursor: 'nesw-resize' },
]

const OUTLINE = 'pointer-events-none absolute border-main-solid'
/**
 * The handle is centred on its place, and the transparent layer before it widens the area that
 * takes a press.
 */
const HANDLE =
  'pointer-events-auto absolute -translate-1/2 rounded-full border-[1.5px] border-main-solid bg-white shadow-[0_1px_3px_rgb(0_0_0/35%)] before:absolute before:-inset-1.5'

/**
 * Turns a place from -1 to 1 into percentages of the frame: -1 gives 0%, 0 gives 50% and 1 gives
 * 100%.
 */
const placed = (u: number, v: number) => ({ left: `${50 + 50 * u}%`, top: `${50 + 50 * v}%` })

type SelectionFramesProps = {
  selected: readonly CanvasBox[]
  scale: number
  /** The angle that a rotation has reached, in radians. */
  rotation: number | undefined
  onPress: (event: PointerEvent, handle: FrameHandle, active: readonly CanvasBox[]) => void
}

export function SelectionFrames({ selected, scale, rotation, onPress }: SelectionFramesProps) {
  // Locked items keep their outline, but neither count towards the frame nor reach a gesture. If
  // everything is locked there is no frame.
  const active = selected.filter(({ locked }) => !locked)
  const frame = active.length > 0 ? frameOf(active) : undefined
  // Wrapping works on one box, so its handles need a single selected text. A locked one leaves
  // active empty and fails the test.
  const isSingleText = selected.length === 1 && active[0]?.item.kind === 'text'

  const press = (handle: FrameHandle) => (event: PointerEvent) => {
    if (event.button !== 0) return
    // Without this the press would also reach the overlay, which would start a move or a marquee
    // of its own.
    event.stopPropagation()
    onPress(event, handle, active)
  }

  // The outline's key includes the cell because an item can have several boxes. The rotation areas
  // are pushed outwards from the corners, and the scale handles come after them so that they lie
  // on top where the two meet. The angle is shown from 0 to 359: -90 degrees reads 270, and 359.6
  // rounds to 360 and reads 0.
  return (
    <>
      {selected.map(({ item, cell, box }) => (
        <div
          key={`${item.id}:${cell}`}
          data-selected-item={item.id}
          className={cn(
            OUTLINE,
            selected.length > 1 || item.kind === 'group' ? 'border-[1.5px]' : 'border-2',
            selected.length === 1 && item.kind === 'group' && 'border-dotted',
          )}
          style={boxStyleOf(box, scale)}
        />
      ))}
      {frame && (
        <div className="pointer-events-none absolute" style={boxStyleOf(frame, scale)}>
          {active.length > 1 && (
            <div className={cn(OUTLINE, 'inset-0 border-[1.5px] border-dotted')} />
          )}
          {resizeHandles.map(({ name, u, v, angle, cursor }) => (
            <Fragment key={name}>
              <div
                data-handle={`rotate-${name}`}
                className="pointer-events-auto absolute size-5.5"
                style={{
                  ...placed(u, v),
                  translate: `${u < 0 ? -100 : 0}% ${v < 0 ? -100 : 0}%`,
                  cursor: rotationCursor(angle + degreesOf(frame.rotation)),
                }}
                onPointerDown={press({ kind: 'rotate' })}
              />
              <div
                data-handle={name}
                className={cn(HANDLE, 'size-3 before:-inset-0.5')}
                style={{ ...placed(u, v), cursor }}
                onPointerDown={press({ kind: 'scale', u, v })}
              />
            </Fragment>
          ))}
          {isSingleText &&
            [-1, 1].map((side) => (
              <div
                key={side}
                data-handle={side < 0 ? 'w' : 'e'}
                className={cn(HANDLE, 'h-4.5 w-[5px] cursor-ew-resize border before:inset-y-0')}
                style={placed(side, 0)}
                onPointerDown={press({ kind: 'wrap', side })}
              />
            ))}
        </div>
      )}
      {frame && rotation !== undefined && (
        <output
          className="pointer-events-none absolute rounded-medium bg-black/75 px-1.5 py-0.5 text-caption-highlight text-white tabular-nums"
          style={{ left: frame.x * scale, top: (frame.y - frame.height / 2) * scale - 32 }}
        >
          {((Math.round(degreesOf(rotation)) % 360) + 360) % 360}°
        </output>
      )}
    </>
  )
}

function degreesOf(radians: number): number {
  return (radians * 180) / Math.PI
}
