import { join } from 'node:path'

import type { Aspect } from '@kavrix/service-records'

/** Its README explains the notation. */
export const TRAINING = join(import.meta.dirname, '../../packages/request-reader/training/clips')

export type WantedClip = {
  /** Any that isn't there yet, unless it is told */
  story?: number
  aspect?: Aspect
  /** Shorter or longer than before, or so many seconds */
  length?: '<' | '>' | number
  /** Only these of its film */
  lines?: number[]
  /** It showed the whole story before. */
  isCutLater?: boolean
  /** What somebody has asked for */
  topic?: string
}

export type Wanted = 'same' | 'ask' | WantedClip[]

export type MarkedMessage = {
  sign: '>' | '>>' | '--'
  text: string
  /** What it should lead to, as it is written, and all of that which is equally right */
  mark: string
  wanted: Wanted[]
  /** The clips of a wrong plan, where the next message corrects that */
  shown?: WantedClip[]
}

/** Some clips of a film, or none yet, and what is written about them */
export type Scene = { film: string; clips: WantedClip[]; messages: MarkedMessage[] }

export const ASPECTS: Record<string, Aspect> = { '': '9:16', w: '16:9', s: '1:1' }
const CLIP = /^(\d+)([ws]?)(?:([<>])|@(\d+)|([:/])([\d,-]+))?(?: "(.+)")?$/

function linesIn(ranges: string): number[] {
  return ranges.split(',').flatMap((range) => {
    const [first, last = first] = range.split('-').map(Number) as [number, number?]
    return Array.from({ length: last - first + 1 }, (_, at) => first + at)
  })
}

function clipIn(text: string): WantedClip {
  if (text === '?') return {}
  const [, story, shape, step, seconds, sign, lines, topic] = CLIP.exec(text) ?? []
  if (!story) throw new Error(`"${text}" tells of no clip`)
  return {
    story: Number(story),
    aspect: ASPECTS[shape!],
    length: seconds ? Number(seconds) : (step as '<' | '>' | undefined),
    lines: lines ? linesIn(lines) : undefined,
    isCutLater: sign === '/',
    topic,
  }
}

const clipsIn = (text: string): WantedClip[] =>
  [...text.matchAll(/\S+(?: "[^"]*")?/g)].map(([clip]) => clipIn(clip))

const wantedIn = (text: string): Wanted =>
  text === 'same' || text === 'ask' ? text : clipsIn(text)

export function scenesIn(text: string): Scene[] {
  const scenes: Scene[] = []
  let film = ''
  let written: Pick<MarkedMessage, 'sign' | 'text'> | undefined
  for (const line of text.split('\n')) {
    const [, sign, rest = ''] = /^(\S+) ?(.*)$/.exec(line.trim()) ?? []
    if (sign === 'film') film = rest
    if (sign === '==')
      scenes.push({ film, clips: rest === 'none' ? [] : clipsIn(rest), messages: [] })
    if (sign === '>' || sign === '>>' || sign === '--') written = { sign, text: rest }
    if (sign === '=') {
      const wanted = rest.split('|').map((each) => wantedIn(each.trim()))
      scenes.at(-1)!.messages.push({ ...written!, mark: rest, wanted })
    }
    if (sign === '!') scenes.at(-1)!.messages.at(-1)!.shown = clipsIn(rest)
  }
  return scenes
}
