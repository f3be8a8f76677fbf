/*
 * Checks framing from the edits up to the mounted panel, boundaries and source editor. Most
 * interface tests go through one helper that mounts all three over a test host with two image
 * clips and returns ways to choose a layout, drag and read the clips. The other tests call the
 * edits, the region drag and a preference store directly. The mounted components share the
 * module's own preference store, so what one test remembers is still there for the next.
 */
import type { FramedClip } from '@kavrix/editor-document'
import { image, project } from '@kavrix/editor-document/testing'
import type { OpenedMedia } from '@kavrix/engine'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import { createTestHost, OverHost, pointerOver } from '../testing/index.ts'
import { bandsOf, buildFramingLayout, cropToRegion, placementsOf } from './edits/index.ts'
import { FramingLayoutsPanel } from './framing-layouts-panel.tsx'
import { LayoutBoundaries } from './layout-boundaries.tsx'
import { framingLayoutById, framingLayouts } from './layouts/index.ts'
import { createLayoutPreferences } from './preferences/layout-preferences.ts'
import { dragShotRegion } from './source-editor/drag-shot-region.ts'
import { FramingSourceEditor } from './source-editor/index.ts'

const display = { width: 1080, height: 1920, backgroundColor: '#000000' }
const LANDSCAPE = { width: 1920, height: 1080 }

function openFraming(main = [image('a', 0, 2), image('b', 2, 2)], locked = false) {
  const opened = new Map([['picture', { kind: 'image', ...LANDSCAPE } as OpenedMedia]])
  const framed = project({ main }, { display })
  framed.timeline.layers[0]!.locked = locked
  const editor = createTestHost(framed, { opened })
  // The boundaries are drawn only for a selected clip.
  editor.selectItems('a')
  const { container } = mount(
    <OverHost of={editor}>
      {(host) => (
        <>
          <div className="relative h-48 w-27">
            <LayoutBoundaries host={host} scale={0.1} />
          </div>
          <FramingSourceEditor host={host} store={editor.store} height={180} />
          <div className="h-72 w-52">
            <FramingLayoutsPanel host={host} onClose={() => undefined} />
          </div>
        </>
      )}
    </OverHost>,
  )
  const choose = async (name: string) => {
    await page.getByRole('button', { name, exact: true }).click()
    scrollTo(0, 0)
  }
  return {
    editor,
    choose,
    drag: pointerOver(container),
    clips: () => editor.items() as FramedClip[],
  }
}

// The portrait source matters because the table's regions are meant for 16:9, so they must be
// refitted to keep the picture's proportions.
test.each([LANDSCAPE, { width: 720, height: 1280 }])(
  'no layout stretches a source of %j',
  (picture) => {
    for (const layout of framingLayouts) {
      const framing = buildFramingLayout(layout, { width: 720, height: 1280 }, picture)
      for (const { transform, crop } of [framing, ...framing.layout!.cells]) {
        const { width, height } = cropToRegion(crop)
        // A crop is a fraction of the source, so it has to be multiplied by the picture's size
        // before its shape can be compared with that of the box.
        const shown = (width * picture.width) / (height * picture.height)
        expect(shown).toBeCloseTo(transform.width / transform.height)
      }
    }
  },
)

test('a dragged boundary and region come back with the layout, each in its own band', async () => {
  const { choose, drag, clips } = openFraming()
  const seen = () =>
    bandsOf(clips()[0]!).map(({ top, placement }) => [
      Math.round(top),
      cropToRegion(placementsOf(clips()[0]!)[placement]!.crop).x.toFixed(2),
    ])
  await choose('Double')
  // At scale 0.1 the boundary at 960 lies at 96. Pulled to 0, it stops at the least band height,
  // 0.08 × 1920 = 153.6, which rounds to 154.
  await drag([54, 96], [54, 0])
  expect(seen().map(([top]) => top)).toEqual([0, 154])
  // A 16:9 picture 180 high is 320 wide, so 32 pixels to the right add 0.1 to a region that starts
  // at about 0.025. The result reads 0.13 after rounding.
  await drag([50, 192 + 47], [82, 192 + 47])
  const left = seen()
  expect(left[0]).toEqual([0, '0.13'])

  // Choosing another layout replaces the clip's framing, so the adjusted values can come back only
  // from the remembered preferences.
  await choose('Full Screen')
  await choose('Double')
  expect(seen()).toEqual(left)
})

// One boundary and four corners on each of two shots make nine handles; a locked row shows none of
// them.
test.each([
  [false, 1 + 2 * 4],
  [true, 0],
])('on a row whose lock is %s, a layout of two bands has %d handles', (isLocked, count) => {
  // The clip is framed before mounting, since the layout buttons are disabled on a locked row.
  const clip = image('a', 0, 2, buildFramingLayout(framingLayoutById('5')!, display, LANDSCAPE))
  openFraming([clip], isLocked)
  expect(document.querySelectorAll('[data-shot]')).toHaveLength(2)
  expect(document.querySelectorAll('[role=separator], [data-corner]')).toHaveLength(count)
  const choice = page.getByRole('button', { name: 'Triple', exact: true }).element()
  expect(choice.matches(':disabled')).toBe(isLocked)
})

test('applying to all asks first, and then every change is one step for the whole row', async () => {
  const { editor, choose, clips } = openFraming()
  await choose('1:1')
  await page.getByRole('checkbox').click()
  // Ticking the box alone changes no clip; the other one follows only after the confirmation.
  expect(clips()[1]!.layout).toBeUndefined()
  await choose('Apply')
  expect(clips()[1]).toMatchObject({ layout: { presetId: '9' }, backdrop: { kind: 'blurredSelf' } })

  await choose('Triple')
  expect(clips().map(({ layout, backdrop }) => [layout?.presetId, backdrop])).toEqual([
    ['6', undefined],
    ['6', undefined],
  ])
  // The three steps are the first layout on one clip, its spread to the other, and the last layout
  // on both together.
  expect(editor.store.getSnapshot().revision).toBe(3)
})

// The move stops at x = 400 − 160 = 240. The last case keeps the lower right corner at 260, 100
// and the 2:1 shape, so the top edge at 0 limits it to 200 by 100.
test.each([
  ['move', 999, 0, { x: 240, y: 20, width: 160, height: 80 }],
  ['se', -999, -999, { x: 100, y: 20, width: 80, height: 40 }],
  ['nw', -999, 0, { x: 60, y: 0, width: 200, height: 100 }],
] as const)('a shot dragged by %s stays within its limits', (kind, dx, dy, reached) => {
  const region = { x: 100, y: 20, width: 160, height: 80 }
  expect(dragShotRegion({ kind, region }, dx, dy, { width: 400, height: 225 })).toEqual(reached)
})

test('stored preferences count only when they are sound and newer, and leaving saves once', () => {
  const double = framingLayoutById('5')!
  // With the clock fixed at 100, whatever is remembered here carries that stamp, and only a stored
  // entry with a larger one can replace it.
  const preferences = createLayoutPreferences(() => 100)
  const topAfter = (stored: unknown) => {
    preferences.merge(stored)
    return preferences.appliedTo(double).shots[1]!.box[1]
  }
  const entry = (split: number, savedAt: unknown) => ({
    5: {
      cellRegions: [null, { cellId: '5_1', sourceCropRegion: { x: 'a' } }],
      splits: [split],
      savedAt,
    },
  })
  // The first four values yield no entry. The last yields one, but a split of 7 puts the boundary
  // below the lower end, so the layout keeps its own 960.
  expect([[], 3, null, { 5: {} }, entry(7, 'x')].map(topAfter)).toEqual([960, 960, 960, 960, 960])
  expect(preferences.appliedTo(double).shots[0]!.region).toBe(double.shots[0]!.region)

  const save = vi.fn(async () => undefined)
  const detach = preferences.attachSaver(save)
  preferences.remember(double, [0.4])
  preferences.remember(double, [0.25])
  // The entry stamped 99 is older than the one held, which leaves 0.25 × 1920 = 480; the one
  // stamped 101 wins with 0.75 × 1920 = 1440.
  expect([entry(0.1, 99), entry(0.75, 101)].map(topAfter)).toEqual([480, 1440])
  detach()
  // The second choice restarted the delay of the first, and detaching sends the pending save at
  // once.
  expect(save).toHaveBeenCalledOnce()
})
