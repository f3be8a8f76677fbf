/*
 * Runs withSequenceKept on two plans written as short strings and compares the order it leaves,
 * again as a string. planOf makes one clip of each word, and namesIn reads the outcome back
 * through clipsStandingIn, so a case depends on that order as well.
 */
import { expect, test } from 'vitest'

import { isMade, type PlannedClip, type ToldStory } from '../../../runs/brief.ts'
import type { Wish } from '../wish.ts'
import { withSequenceKept } from './sequence-kept.ts'
import { clipsStandingIn } from './standing-clips.ts'

const STORIES = ['owl', 'bee', 'oar']
const partOf = (title: string) => {
  // Starts lie 1000 ms apart and a story lasts 900, so no two overlap and isSameClip can't take
  // one for another.
  const startMs = 1_000 * STORIES.indexOf(title)
  return { mediaId: 'film', startMs, endMs: startMs + 900 }
}
const told = (title: string): ToldStory => ({ ...partOf(title), title, score: null })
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
function planOf(text: string): Wish {
  const names = text.split(' ')
  const clips = names.map(clipOf)
  const made = ['ring', 'goat', 'hail']
  const results = { projectIds: made, titles: made, shapes: made.map(() => '9:16' as const) }
  // Without isDone the plan counts as open; a done one would come back from withSequenceKept
  // untouched.
  return {
    request: '',
    links: [],
    goal: 'CLIPS',
    clips,
    count: clips.filter(isMade).length,
    shows: names.filter((name) => STORIES.includes(name)).map(told),
    before: { request: '', links: [], goal: 'CLIPS', isDone: true, made, results },
  }
}
const namesIn = ({ clips = [], shows = [] }: Wish): string =>
  clipsStandingIn(clips, shows)
    .map(({ projectId, story }) => projectId ?? story!.title)
    .join(' ')

// In the fourth case the owl comes instead of the ring, so it matches the ring of the plan before
// and stands between goat and hail.
test.each([
  ['hail ring goat', 'ring goat hail owl', 'hail ring goat owl'],
  ['owl ring goat', 'ring* goat owl bee', 'owl ring goat bee'],
  ['ring bee owl', 'ring owl bee', 'ring bee owl'],
  ['goat ring hail', '-ring goat hail owl', 'goat owl hail'],
  ['ring goat', 'ring goat owl', 'ring goat owl'],
  // What came for the ring comes for the hail now.
  ['-ring goat hail owl', 'ring goat -hail owl', 'ring goat owl'],
])('after a plan of “%s”, one of “%s” leaves “%s”', (before, plan, after) => {
  expect(namesIn(withSequenceKept(planOf(before), planOf(plan)))).toBe(after)
})
