import {
  allLayers,
  type EditorDocument,
  itemDurationTicks,
  moveItemToRow,
  placeItem,
  readEditorDocument,
  removeItems,
  setItemSpeed,
  splitItem,
  type TimelineItem,
  updateClip,
  type VideoClip,
} from '@kavrix/editor-document'
import { audio, group, image, randomFrom, seconds, text } from '@kavrix/editor-document/testing'
import { expect, test } from 'vitest'

import { withTeaser } from './hook-tool/write-clip-hook.ts'
import { keptRanges, rebuildWithHook } from './hook/index.ts'
import { addKeptRange, cutFromRanges } from './kept-time.ts'
import { clipDocument, shot } from './testing/hook-clips.ts'

const SEEDS_THAT_FAILED = [98, 228, 232, 249, 1619, 1885, 3490, 197, 1457, 2805, 3442]

const TALK_SECS = 16
const SENTENCE_SECS = 2
const SOUND = { assetId: 'film' }
const TEASER = { startTime: 0, endTime: 3, transition: 'flash' } as const

/**
 * A second of the talk with the look it has, or of a picture between its scenes. Of one that is out,
 * `before` and `after` tell whether its scene goes on there.
 */
type Moment = {
  shows: string | number
  scene: string
  look: string
  speed: number
  isOut: boolean
  before?: boolean
  after?: boolean
}
/**
 * What a row over the film holds, in seconds of the film. `end` is where the last cut has ended it,
 * and `isPassed` says that the talk has come to end before it.
 */
type Placed = {
  id: string
  row: string
  start: number
  length: number
  end: number
  isPassed: boolean
}
/** The film as a table of seconds, which knows nothing of clips. */
type Film = { moments: Moment[]; placed: Placed[]; lead: number }

const isTalk = ({ shows }: Moment) => typeof shows === 'number'
const lengthOf = (moments: readonly Moment[]) =>
  moments.reduce((sum, { speed, isOut }) => sum + (isOut ? 0 : 1 / speed), 0)

function talkEndOf({ moments, lead }: Film): number {
  const last = moments.findLastIndex((moment) => isTalk(moment) && !moment.isOut)
  return lead + lengthOf(moments.slice(0, last + 1))
}

const isShown = ({ start, end }: Placed) => start < end
const isBehind = (film: Film, each: Placed) =>
  isShown(each) && each.start >= talkEndOf(film) && !each.isPassed

/** Of a change of the talk: what stood behind it moves with its end, all else keeps its time. */
function changeFilm(film: Film, change: () => void): void {
  const end = talkEndOf(film)
  const behind = film.placed.filter((each) => isBehind(film, each))
  const mainEnd = () => film.lead + lengthOf(film.moments)
  const reaches = film.placed.map((each) =>
    isShown(each) ? Math.max(0, each.end - mainEnd()) : Infinity,
  )
  change()
  // The pictures end with the main row, or with what stands behind the talk.
  let picturesEnd = mainEnd()
  for (const each of behind) {
    each.start += talkEndOf(film) - end
    each.end = each.start + each.length
    if (each.row !== 'music') picturesEnd = Math.max(picturesEnd, each.end)
  }
  for (const [index, each] of film.placed.entries()) {
    if (behind.includes(each)) continue
    const next = behind.filter(({ row }) => row === each.row).map(({ start }) => start)
    const reached = mainEnd() + reaches[index]!
    each.end = Math.min(each.start + each.length, reached, picturesEnd, ...next)
    each.isPassed = each.start >= talkEndOf(film)
  }
}

/** The nearest moment on one side that is still shown, as far as the scene goes on. */
function restOf({ moments }: Film, index: number, side: 'before' | 'after'): Moment | undefined {
  const [step, opposite] = side === 'before' ? [-1, 'after' as const] : [1, 'before' as const]
  for (let at = index; moments[at]![side]; at += step) {
    const next = moments[at + step]
    if (!next || !isTalk(next)) return undefined
    if (!next.isOut) return next
    if (!next[opposite]) return undefined
  }
  return undefined
}

/** What is out follows the rest of its scene, unless that looks differently on its two sides. */
function setOut(film: Film, sentence: number, isOut: boolean): void {
  const { moments } = film
  const torn = new Set<Moment>()
  const present = moments.map((moment, index) => {
    const rests = moment.isOut
      ? (['before', 'after'] as const).flatMap((side) => restOf(film, index, side) ?? [])
      : []
    if (new Set(rests.map(({ look }) => look)).size > 1) torn.add(moment)
    const { look } = torn.has(moment) ? moment : (rests[0] ?? moment)
    return { look, scene: (rests.find((rest) => rest.look === look) ?? moment).scene }
  })
  for (const [index, moment] of moments.entries()) Object.assign(moment, present[index])
  for (const [index, moment] of moments.entries()) {
    if (!isTalk(moment) || Math.floor(Number(moment.shows) / SENTENCE_SECS) !== sentence) continue
    moment.isOut = isOut
    if (!isOut) continue
    const goesOnIn = (other: Moment | undefined) =>
      other?.scene === moment.scene && other.look === moment.look && !torn.has(other)
    moment.before = goesOnIn(moments[index - 1])
    moment.after = goesOnIn(moments[index + 1])
  }
  for (const [index, moment] of moments.entries()) {
    const next = moments[index + 1]
    if (!next?.isOut || !moment.isOut || torn.has(moment) !== torn.has(next)) continue
    const isOne = moment.after || next.before || moment.scene === next.scene
    if (isOne && moment.look === next.look) moment.after = next.before = true
  }
}

function setLead(film: Film, lead: number): void {
  for (const each of film.placed) {
    if (!isBehind(film, each)) each.start = Math.max(0, each.start - film.lead) + lead
  }
  film.lead = lead
}

function tableOf(film: Film) {
  const main = film.moments
    .filter(({ isOut }) => !isOut)
    .map(({ shows, speed, look }) =>
      isTalk({ shows } as Moment) ? `${shows} ${speed} ${look}` : shows,
    )
  const placed = film.placed.filter(isShown).map(({ id, start, end }) => `${id} ${start}–${end}`)
  return {
    main: [...Array.from({ length: film.lead }, () => 'teaser'), ...main],
    placed: placed.sort(),
  }
}

const isScene = (item: TimelineItem): item is VideoClip =>
  item.kind === 'video' && item.id !== 'collection-hook-teaser'
const mainItems = ({ project }: EditorDocument) => project.timeline.layers[0]!.clips
const lookOf = ({ audio: sound, colorAdjustments, crop }: VideoClip) =>
  [sound?.muted && 'muted', colorAdjustments && 'grey', crop && 'cropped'].filter(Boolean).join()

function playedBy(document: EditorDocument) {
  const inSeconds = (ticks: number) => Number((ticks / seconds(1)).toFixed(3))
  const main = mainItems(document).flatMap((item) => {
    const length = inSeconds(itemDurationTicks(item))
    const name = item.id === 'collection-hook-teaser' ? 'teaser' : item.id
    if (!isScene(item)) return Array.from({ length }, () => name)
    const { contentInTicks, speed = 1 } = item
    const first = inSeconds(contentInTicks)
    return Array.from({ length: length * speed }, (_, n) => `${first + n} ${speed} ${lookOf(item)}`)
  })
  const placed = allLayers(document.project)
    .slice(1)
    .flatMap(({ clips }) => clips)
    .map((item) => {
      const start = inSeconds(item.startTicks)
      return `${item.id} ${start}–${start + inSeconds(itemDurationTicks(item))}`
    })
  return { main, placed: placed.sort() }
}

/** The moments of each item on the main row. */
function momentsOf(document: EditorDocument, film: Film): Map<TimelineItem, Moment[]> {
  const visible = film.moments.filter(({ isOut }) => !isOut)
  const moments = new Map<TimelineItem, Moment[]>()
  let passed = 0
  for (const item of mainItems(document)) {
    if (item.id === 'collection-hook-teaser') continue
    const speed = isScene(item) ? (item.speed ?? 1) : 1
    const count = Math.round((itemDurationTicks(item) / seconds(1)) * speed)
    moments.set(item, visible.slice(passed, passed + count))
    passed += count
  }
  return moments
}

type Random = (limit: number) => number

const GREY = {
  exposure: 0,
  temperature: 0,
  tint: 0,
  contrast: 0,
  saturation: -1,
  blackPoint: 0,
  whitePoint: 1,
}

/** An edit of the editor, on the document and in the table. */
function editBoth(document: EditorDocument, film: Film, random: Random, newId: string) {
  const scenes = mainItems(document).filter(isScene)
  const scene = scenes[random(scenes.length)]!
  const own = momentsOf(document, film).get(scene)!
  const apply = (project: EditorDocument['project']) => ({ ...document, project })
  const repaint = (fields: Partial<VideoClip>) => {
    const painted = { ...scene, ...fields }
    for (const moment of own) moment.look = lookOf(painted)
    return apply(updateClip(document.project, scene.id, () => painted))
  }

  const edits = [
    () => repaint({ audio: { ...SOUND, muted: !scene.audio?.muted || undefined } }),
    () => repaint({ colorAdjustments: scene.colorAdjustments ? undefined : GREY }),
    () => {
      const { speed = 1 } = scene
      if (own.length < 2 * SENTENCE_SECS) return document
      const at = scene.startTicks + seconds(SENTENCE_SECS / speed)
      for (const moment of own.slice(SENTENCE_SECS)) moment.scene = newId
      return apply(splitItem(document.project, scene.id, at, newId).project)
    },
    () => {
      const speed = scene.speed === 2 ? 1 : 2
      for (const moment of own) moment.speed = speed
      return apply(setItemSpeed(document.project, scene.id, speed).project)
    },
    () => {
      const index = film.moments.indexOf(own[0]!)
      const before = film.moments.slice(0, index).findLastIndex(({ isOut }) => !isOut)
      film.moments.splice(before + 1, 0, {
        shows: newId,
        scene: newId,
        look: '',
        speed: 1,
        isOut: false,
      })
      const picture = image(newId, scene.startTicks / seconds(1), 1)
      const placement = { kind: 'layer', layerId: 'main' } as const
      return apply(placeItem(document.project, placement, picture).project)
    },
    () => {
      const start = random(Math.ceil(talkEndOf(film)) + 1)
      const length = 1 + random(6)
      film.placed.push({
        id: newId,
        row: newId,
        start,
        length,
        end: start + length,
        isPassed: false,
      })
      const title = random(2)
        ? text(newId, start, length)
        : group(newId, start, [text(`${newId}-child`, 0, length)])
      const placement = { kind: 'newLayer', next: 'main', side: 'above' } as const
      return apply(placeItem(document.project, placement, title).project)
    },
    () => {
      const shown = film.placed.filter(isShown)
      const id = shown[random(shown.length)]?.id
      if (!id) return document
      film.placed = film.placed.filter((each) => each.id !== id)
      return apply(removeItems(document.project, [id]).project)
    },
    () => {
      const long = film.placed.filter(({ start, end }) => end - start > 1)
      const split = long[random(long.length)]
      if (!split) return document
      const at = split.start + 1 + random(split.end - split.start - 1)
      const length = split.start + split.length - at
      film.placed.push({ ...split, id: newId, start: at, length })
      Object.assign(split, { length: at - split.start, end: at })
      return apply(splitItem(document.project, split.id, seconds(at), newId).project)
    },
    () => {
      if (film.lead || film.moments.some(({ isOut }) => isOut)) return document
      film.moments = [...own, ...film.moments.filter((moment) => !own.includes(moment))]
      const placement = { kind: 'layer', layerId: 'main' } as const
      return apply(moveItemToRow(document.project, scene.id, placement, 0).project)
    },
  ]
  return edits[random(edits.length)]!()
}

test('cuts and a teaser leave everything else in the film as a plain table says', () => {
  const song = {
    id: 'song',
    row: 'music',
    start: 0,
    length: TALK_SECS,
    end: TALK_SECS,
    isPassed: false,
  }
  for (const seed of [...Array.from({ length: 90 }, (_, n) => n + 1), ...SEEDS_THAT_FAILED]) {
    const random = randomFrom(seed)
    let document = clipDocument({
      main: [
        shot('a', 0, [0, 6], { audio: SOUND }),
        shot('b', 6, [6, 10], { audio: SOUND, crop: { left: 0.2, top: 0, right: 0.2, bottom: 0 } }),
        shot('c', 10, [10, TALK_SECS], { audio: SOUND }),
      ],
      music: [audio('song', 0, TALK_SECS)],
    })
    const film: Film = {
      moments: Array.from({ length: TALK_SECS }, (_, shows) => {
        const look = shows >= 6 && shows < 10 ? 'cropped' : ''
        const scene = shows < 6 ? 'a' : shows < 10 ? 'b' : 'c'
        return { shows, scene, look, speed: 1, isOut: false }
      }),
      placed: [{ ...song }],
      lead: 0,
    }
    for (let step = 0; step < 30; step++) {
      const place = `seed ${seed}, step ${step}`
      const sentence = random(TALK_SECS / SENTENCE_SECS)
      const block = { start: sentence * SENTENCE_SECS, end: (sentence + 1) * SENTENCE_SECS }
      const isOut = film.moments.find(({ shows }) => shows === block.start)!.isOut
      const kept = keptRanges(document)
      const action = random(8)
      if (action < 4) {
        const ranges = isOut ? addKeptRange(kept, block, 1 / 30) : cutFromRanges(kept, block)
        if (ranges.length === 0) continue
        document = rebuildWithHook(document, ranges)
        changeFilm(film, () => setOut(film, sentence, !isOut))
      } else if (action === 4) {
        document = withTeaser(document, undefined, film.lead ? null : TEASER)
        // A moment of a scene at double speed takes half the time.
        const [first] = mainItems(document)
        const lead = isScene(first!) ? 0 : itemDurationTicks(first!) / seconds(1)
        changeFilm(film, () => setLead(film, film.lead ? 0 : lead))
      } else document = editBoth(document, film, random, `n${step}`)
      document = readEditorDocument(document)
      expect(playedBy(document), place).toEqual(tableOf(film))
    }
  }
})
