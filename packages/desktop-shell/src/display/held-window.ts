import { randomInt } from 'node:crypto'

import type { WindowOptions } from '../platform.ts'
import { connectToDisplay } from './display-connection.ts'

export type Place = { left: number; top: number }

/** A window that its program opens while nobody sees it yet. */
export type HeldWindow = {
  /** Where the program has to put the window: it is known by this place. */
  readonly hiddenPlace: Place
  /** The window opens for the person, here. */
  release(place: Place): void
}

const CREATE_WINDOW = 1
const CHANGE_WINDOW_ATTRIBUTES = 2
const REPARENT_WINDOW = 7
const BACKGROUND = 0x2
const EVENT_MASK = 0x800
const EVENTS_OF_CHILDREN = 0x80000
const WINDOW_CREATED = 16

/** Two numbers of 16 bits share one value of a request. */
const pair = (low: number, high: number): number => (low & 0xffff) | (high << 16)

/** Some windows have an opacity in the highest byte. */
const numberOfColor = (color: string): number => 0xff000000 + Number.parseInt(color.slice(1), 16)

/** Out of the screen on every display, also where the desktop enlarges everything three times. */
const pickHiddenPlace = (): number => -randomInt(5000, 10_000)

/**
 * Browsers show their window at once, empty, and desktops move it onto the screen wherever it was put.
 * So the window becomes part of one that is never shown, before its desktop hears of it, and returns
 * when it is ready. Nothing on displays that don't allow it.
 */
export const holdNextWindow = async ({
  width,
  backgroundColor,
}: WindowOptions): Promise<HeldWindow | undefined> => {
  const { DISPLAY: address = '', WAYLAND_DISPLAY: waylandDisplay } = process.env
  const display = waylandDisplay ? undefined : await connectToDisplay(address)
  if (!display) return undefined
  const { rootWindow, firstId: cover, request } = display
  const hiddenPlace = { left: pickHiddenPlace(), top: pickHiddenPlace() }
  let held: { window: number; scale: number } | undefined

  display.onEvent(({ type, bytes }) => {
    if (type !== WINDOW_CREATED || held) return
    const scale = bytes.readUInt16LE(16) / width
    const isAt = (offset: number, expected: number): boolean =>
      Math.abs(bytes.readInt16LE(offset) / scale - expected) < 5
    if (!isAt(12, hiddenPlace.left) || !isAt(14, hiddenPlace.top)) return
    held = { window: bytes.readUInt32LE(8), scale }
    request(REPARENT_WINDOW, [held.window, cover, 0])
    // The person sees it until the browser has drawn the page once more.
    const color = numberOfColor(backgroundColor)
    request(CHANGE_WINDOW_ATTRIBUTES, [held.window, BACKGROUND, color])
  })
  request(CREATE_WINDOW, [cover, rootWindow, 0, pair(1, 1), 0, 0, 0])
  request(CHANGE_WINDOW_ATTRIBUTES, [rootWindow, EVENT_MASK, EVENTS_OF_CHILDREN])

  return {
    hiddenPlace,
    release({ left, top }) {
      if (held) {
        const { window, scale } = held
        request(REPARENT_WINDOW, [window, rootWindow, pair(left * scale, top * scale)])
      }
      display.close()
    },
  }
}
