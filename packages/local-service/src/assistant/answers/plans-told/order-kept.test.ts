/*
 * Checks that a new plan keeps the order of the one before it. Plans are written as short texts of
 * names, built into briefs, put through withOrderKept and read back as names.
 */
import type { ForeseenResult } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import type { Brief, PlannedClip, ToldStory } from '../../../runs/brief.ts'
import { withOrderKept } from './order-kept.ts'

const STORIES = ['owl', 'bee', 'oar']
/**
 * Each story gets 900 ms of its own second, so “bee” runs from 1000 to 1900. Different stories
 * never overlap, and the same one is recognised in both plans by its time.
 */
const partOf = (title: string) => {
  const startMs = 1_000 * STORIES.indexOf(title)
  return { mediaId: 'film', startMs, endMs: startMs + 900 }
}
const told = (title: string): ToldStory => ({ ...partOf(title), title, score: null })
const shown = (title: string): ForeseenResult => {
  return { title, headline: '', score: null, aspect: '9:16', parts: [partOf(title)] }
}
const NEW: PlannedClip = { becomes: 'new' }
/** "ring*" is made anew, and "-ring" goes. */
const clipOf = (name: string): PlannedClip => {
  if (STORIES.includes(name)) return NEW
  const projectId = name.replace(/\W/g, '')
  return {
    projectId,
    becomes: name.endsWith('*') ? 'changed' : name[0] === '-' ? 'replaced' : 'kept',
  }
}
function planOf(text: string): Brief {
  const names = text.split(' ')
  const clips = names.map(clipOf)
  const shows = names.filter((name) => STORIES.includes(name)).map(told)
  const outputs = shows.length + clips.filter(({ becomes }) => becomes === 'changed').length
  const media = ['film']
  return {
    goal: 'CLIPS',
    request: '',
    media,
    format: { aspect: '9:16' },
    outputs,
    clips,
    shows,
  } as Brief
}
/**
 * New clips carry no id, so they take the story titles in turn. This reads correctly only if shows
 * was reordered together with the clips.
 */
const namesIn = ({ clips, shows }: Brief): string => {
  const stories = shows!.map(({ title }) => title)
  return clips!
    .filter(({ becomes }) => becomes !== 'replaced')
    .map(({ projectId = stories.shift() }) => projectId)
    .join(' ')
}

test.each([
  ['hail ring goat', 'ring goat hail owl', 'hail ring goat owl'],
  ['owl ring goat', 'ring* goat owl bee', 'owl ring goat bee'],
  ['ring bee owl', 'ring owl bee', 'ring bee owl'],
  ['goat ring hail', '-ring goat hail owl', 'goat hail owl'],
  ['ring goat', 'ring goat owl', 'ring goat owl'],
])('after a plan of “%s”, one of “%s” leaves “%s”', (before, plan, after) => {
  // The earlier plan holds its stories as results instead of shows. After “owl ring goat”, the
  // plan “ring* goat owl bee” has its first three places refilled in the old order, while “bee”
  // stays fourth.
  const { shows, ...open } = planOf(before)
  const results = shows!.map(({ title }) => shown(title))
  expect(namesIn(withOrderKept(planOf(plan), { ...open, results }))).toBe(after)
})
