import { afterEach, expect, test, vi } from 'vitest'

import { startTestApplication } from '../testing/start-application.ts'
import { startDesktop } from '../testing/start-desktop.ts'
import { connectToDisplay } from './display-connection.ts'

const CHANGE_WINDOW_ATTRIBUTES = 2
const [EVENT_MASK, EVENTS_OF_CHILDREN] = [0x800, 0x80000]
const WINDOW_SHOWN = 19
/** Where the place and size stand in the events that tell of them. */
const GEOMETRY: Record<number, number> = { 16: 12, 22: 16 }

/** Every place at which a window of at least this width is in sight, its frame included. */
const watchPlaces = async (leastWidth: number): Promise<Set<string>> => {
  const seen = new Set<string>()
  const places = new Map<number, string>()
  const shown = new Set<number>()
  const display = (await connectToDisplay(process.env.DISPLAY!))!
  display.onEvent(({ type, bytes }) => {
    const window = bytes.readUInt32LE(8)
    const start = GEOMETRY[type]
    if (start && bytes.readUInt16LE(start + 4) >= leastWidth) {
      places.set(window, `${bytes.readInt16LE(start)},${bytes.readInt16LE(start + 2)}`)
    }
    if (type === WINDOW_SHOWN) shown.add(window)
    const place = places.get(window)
    if (place && shown.has(window)) seen.add(place)
  })
  display.request(CHANGE_WINDOW_ATTRIBUTES, [display.rootWindow, EVENT_MASK, EVENTS_OF_CHILDREN])
  return seen
}

afterEach(() => vi.unstubAllEnvs())

test('a window comes into sight once, with its page, in the middle of the screen', async () => {
  await using desktop = await startDesktop()
  vi.stubEnv('DISPLAY', desktop.environment.DISPLAY)
  vi.stubEnv('XAUTHORITY', desktop.environment.XAUTHORITY)
  const places = await watchPlaces(1200)
  await using application = await startTestApplication({ display: desktop })
  await application.reported('ready-to-show')
  const page = await application.openUndrivenPage()
  await expect.poll(() => page.evaluate('screenX + outerWidth / 2')).toBe(1680 / 2)
  await expect.poll(() => places.size).toBe(1)
})

test('nobody without its key sees a virtual display', async () => {
  await using desktop = await startDesktop()
  const { DISPLAY, XAUTHORITY } = desktop.environment
  vi.stubEnv('XAUTHORITY', XAUTHORITY)
  expect(await connectToDisplay(DISPLAY)).toBeDefined()
  vi.stubEnv('XAUTHORITY', '/dev/null')
  expect(await connectToDisplay(DISPLAY)).toBeUndefined()
})
