import type { Part } from '../../../choosing/index.ts'
import { clockOf, isOnlyAsking, readingOf } from '../../../requests/index.ts'
import type { ToldStory } from '../../../runs/brief.ts'
import type { Facts } from '../facts.ts'
import { namesPlace, placesCounted, placesNamed } from '../named-clips/named-clips.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { Offer } from '../offer.ts'
import { changesPlan } from '../wish.ts'
import { placeOffered } from './offered-parts.ts'

type OfferedPart = Part & { label: string }

const CLOCKS = /\d+(?::\d\d){1,2}/g

export const msOfClock = (clock: string): number =>
  clock.split(':').reduce((sum, part) => sum * 60 + Number(part), 0) * 1_000

/** The parts of a film that buttons offer clips of */
const partsOffered = (offers: Partial<Offer>[], mediaId: string): OfferedPart[] =>
  offers.flatMap((offer) => {
    const [startMs, endMs] = (placeOffered(offer)?.match(CLOCKS) ?? []).map(msOfClock)
    return startMs === undefined || endMs === undefined
      ? []
      : [{ mediaId, startMs, endMs, label: offer.label ?? '' }]
  })

/** "Make that one, and …" */
const THAT_ONE = /\b(?:that|this)(?: (?:one|bit|part|moment|story))?\b(?=\W*(?:,|and\b|$))/i
const NAMING = new Set(['wanted', 'results', 'from'])

/** An order for parts that were offered, and what else it names: a plan shows all of that. */
export function offersTaken(
  written: string,
  offers: { latest: Partial<Offer>[]; all: Partial<Offer>[] },
  facts: Facts,
): { text: string; shows?: ToldStory[] } | undefined {
  const [mediaId = ''] = facts.mediaIds
  const [latest, all] = [offers.latest, offers.all].map((each) => partsOffered(each, mediaId))
  if (!latest || !all || all.length === 0) return undefined
  const said = readingOf(written, { state: 'none' })
  if (!changesPlan(said.acts) || isOnlyAsking(said)) return undefined
  const names = {
    titles: all.map(({ label }) => label),
    said: () => all.map(facts.saidWithin),
  }
  const partNamed = (words: string): OfferedPart | undefined => {
    const [clock] = words.match(CLOCKS) ?? []
    if (clock)
      return all.find(
        ({ startMs, endMs }) => msOfClock(clock) >= startMs - 1_000 && msOfClock(clock) < endMs,
      )
    const stems = tellingIn(words)
    if (stems.length === 0)
      return namesPlace(words) ? latest[placesCounted(words, latest.length)[0]!] : undefined
    const [place, ...others] = placesNamed(words, names)
    return place === undefined || others.length > 0 ? undefined : all[place]
  }
  const pointed = said.passages.every(({ text }) => !THAT_ONE.test(text)) && THAT_ONE.test(written)
  const wanted = said.passages.filter(({ mark }) => NAMING.has(mark))
  const parts = wanted.map(({ text }) => partNamed(text))
  const isExact = pointed || wanted.some(({ text }) => namesPlace(text) || /\d:\d\d/.test(text))
  const taken = [...(pointed ? latest.slice(0, 1) : []), ...parts.flatMap((part) => part ?? [])]
  const others = wanted.filter((_, at) => !parts[at]).map(({ text }) => text)
  const count = taken.length + others.length
  if (!isExact || taken.length === 0 || count < 2) return undefined
  if (others.length === 0) {
    const places = taken.map(({ startMs, endMs }) => `${clockOf(startMs)} to ${clockOf(endMs)}`)
    return { text: `${count} clips from ${places.join(' and ')}` }
  }
  const about = others.map((topic) => `one of them about ${topic}`)
  return {
    text: [`${count} clips of the best moments`, ...about].join(', '),
    shows: taken.map(({ label: _label, ...part }) => ({ ...part, title: '', score: null })),
  }
}
