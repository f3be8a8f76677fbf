/*
 * Checks which plan comes out when somebody says one or more texts in a row. Each row goes through
 * `after`, which folds its texts into a wish, and `planTold` writes that wish as one line that is
 * compared as a whole. The first table starts from an empty wish, the second from one with
 * finished clips, and the last only checks that certain texts join nothing. All of them read the
 * same film facts, so the short story names mean the same throughout.
 */
import { expect, test } from 'vitest'

import type { JoinedClip } from '../../../runs/brief.ts'
import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'
import type { Wish } from '../wish.ts'

/**
 * Wish and facts come from one call and belong together. The facts also serve the rows that start
 * from `NOTHING`: there the film has its stories, but the wish has no clips.
 */
const { made: MADE, facts: FACTS } = finishedClips(BAKERS)
const NOTHING: Wish = { request: '', links: [] }
/** What the film tells beside the clips that are there */
const STORIES = ['van', 'stars', 'oven', 'trumpet']

/**
 * A story gets its name by its index in `storiesTold()`, so `STORIES` has to keep the order of
 * that list. Medium and start must match exactly. Anything else gives index -1 and thus undefined,
 * which callers replace by a name of their own.
 */
const storyOf = (mediaId: string, startMs: number): string | undefined =>
  STORIES[
    FACTS.storiesTold().findIndex((each) => each.mediaId === mediaId && each.startMs === startMs)
  ]

/**
 * A finished clip goes by its project id, a story by its short name, and what is still to be found
 * by how many are sought and under which title. So a join without parts that seeks 3 under "funny
 * mishaps" reads "3 funny mishaps", and one with an empty title reads "5 any".
 */
function nameOf({ projectId, title, parts: [part], sought }: JoinedClip): string {
  // Only the first part is looked at, and there is none while a story is still sought.
  const story = part && storyOf(part.mediaId, part.startMs)
  return projectId ?? story ?? `${sought} ${title || 'any'}`
}

/** The clips that there are to be, and what those show that are put together */
function planTold({ clips = [], shows = [], count = 0 }: Wish): string {
  // These names are used up one by one by the new clips below, so `shows` has to stand in the
  // order of those clips. What is no known story falls back on its first topic.
  const left = shows.map(
    ({ mediaId, startMs, topics = [] }) => storyOf(mediaId, startMs) ?? topics[0],
  )
  // A plan may hold only a count and no clips. A count of 3 then stands for three new clips, and a
  // count of 0 gives an empty text, whatever `shows` holds.
  const all =
    clips.length > 0 ? clips : Array.from({ length: count }, () => ({ becomes: 'new' as const }))
  return all
    .flatMap(
      ({ joins, projectId, becomes, aspect, lasting }: NonNullable<Wish['clips']>[number]) => {
        // Upright is left out as the usual shape, so "van + oven" alone means 9:16 or no shape at
        // all. Shape and length are told for joined clips only: where both are wanted wide, the
        // plan still reads "van + oven 16:9, stars".
        const look = [aspect !== '9:16' && aspect, lasting].filter(Boolean)
        // This has to come before the check for new clips: a joined one must not take a name from
        // `left` that belongs to a single clip behind it.
        if (joins) return [joins.map(nameOf).join(' + '), ...look].join(' ')
        // "another" is a new clip for which no story or topic is left.
        if (becomes === 'new') return left.shift() ?? 'another'
        // A kept clip gives an empty list, which `flatMap` drops, so it leaves no stray comma.
        return becomes === 'kept' ? [] : `${projectId} ${becomes}`
      },
    )
    .join(', ')
}

/**
 * Each text meets the wish that the one before it left, so the order within a row matters. `open`
 * is cleared before each of them, and nothing in it carries over to the next text.
 */
const after = (texts: string[], there: Wish): Wish =>
  texts.reduce((wish, text) => withText({ ...wish, open: undefined }, text, FACTS), there)

// In a plan, " + " links what one clip shows, in its order, and a comma parts the clips. Counts
// before "any" can be followed through `countIn`: a best length of 120 seconds at 12 seconds a
// story makes 10, which is capped at 8, while 10 seconds round to 1 and are raised to 2.
test.each([
  [['one video of the van, the trumpet and the oven'], 'van + trumpet + oven'],
  [
    ['the van and the trumpet in one clip, trumpet first, 20 sec'],
    'trumpet + van about 20 seconds',
  ],
  [['a wide clip with her stories (van, stars) strung together'], 'van + stars 16:9'],
  [['the van and the oven all put together, plus the trumpet story'], 'van + oven, trumpet'],
  [
    [
      'one clip with the best stories put together, van, stars and oven. plus the trumpet guy on his own',
    ],
    'van + stars + oven, trumpet',
  ],
  [
    ['four videos: van, stars, oven, each on its own, and a fourth with all three of them in full'],
    'van, stars, oven, van + stars + oven',
  ],
  [
    [
      'the 3 most moving moments, and then the same three as one film in the order van, stars, oven',
    ],
    'van, stars, oven, van + stars + oven',
  ],
  [
    ['one reel made of the van, the oven and the stars, plus the trumpet as a single clip'],
    'van + oven + stars, trumpet',
  ],
  // What a list counts is what it counts, whichever of it is put together.
  [
    ['3 clips: 1. the van, 2. the stars, 3. one put together of the oven and the trumpet'],
    'van, stars, oven + trumpet',
  ],
  [
    [
      'I need 1. the van, 2. the trumpet, and put these two together in one video. 3. the stars, on its own',
    ],
    'van + trumpet, stars',
  ],
  [
    ['One video put together of two stories: the van, the oven. In this order. Nothing else.'],
    'van + oven',
  ],
  // The same stories may be wanted one by one, too.
  [
    ['one long clip out of the 3 best stories, and then the same three as single clips, all wide'],
    '3 any 16:9, another, another, another',
  ],
  [
    ['3 single clips, and one video with all three of them in it'],
    'another, another, another, 3 any',
  ],
  [
    ['one video of the van, the oven and the stars, and those three as single clips too'],
    'van + oven + stars, van, stars, oven',
  ],
  [
    [
      'the van, the oven and the stars',
      'no, just two clips: the van and the oven in one, and the stars',
    ],
    'van + oven, stars',
  ],
  [['3 clips', 'nah just 1 vid w the van, the oven n the trumpet'], 'van + oven + trumpet'],
  [
    ['two clips, please: one with the van and the oven together, one with the stars'],
    'van + oven, stars',
  ],
  [['two clips, the van and the oven, and a best-of'], 'van, oven, 5 any'],
  [['one reel with the van and the oven together', 'and the trumpet too'], 'van + oven + trumpet'],
  [['one reel with the van, the oven and the trumpet', 'without the oven'], 'van + trumpet'],
  [['the van and the oven in one clip, and a clip about the trumpet', 'no trumpet'], 'van + oven'],
  [['two clips, the van and the oven, and a best-of', 'no best-of'], 'van, oven'],
  [['one reel with the van and the oven together', 'oven first', 'square'], 'oven + van 1:1'],
  [['one reel with the van and the oven together', 'no, two single clips'], 'van, oven'],
  [
    [
      'the van and the oven in one clip, and a clip about the trumpet',
      'put the trumpet in there at the end',
    ],
    'van + oven + trumpet',
  ],
  [
    ['one video of the van, the oven and the stars, stars first, and each of them as a short too'],
    'stars + van + oven, van, stars, oven',
  ],
  // Nobody can tell what it means, and all that is planned stays.
  [['one reel with the van and the oven together', 'end it after the horse'], 'van + oven'],
  [
    ['the van and the oven in one clip, and a clip about the trumpet', 'put the stars in that one'],
    'van + oven + stars, trumpet',
  ],
  [
    ['3 clips. First one: the van and the oven together. Second: the trumpet. Third: the stars'],
    'van + oven, trumpet, stars',
  ],
  [
    ['a minute with the best of her for YouTube, and a short teaser'],
    '5 any 16:9 about 60 seconds, 3 any 16:9 15 to 30 seconds',
  ],
  [
    ['one reel of the van, the oven and the stars', 'swap the oven for the trumpet'],
    'van + trumpet + stars',
  ],
  [
    ['the van and the oven in one clip, and a clip about the trumpet', 'the joined one wide'],
    'van + oven 16:9, trumpet',
  ],
  [
    [
      'the van and the oven in one clip, and a clip about the trumpet',
      'the stars instead of the trumpet',
    ],
    'van + oven, stars',
  ],
  [
    ['one trailer max 30 sec put together from the best lines, plus 2 single stories. all wide'],
    '3 any 16:9 up to 30 seconds, another, another',
  ],
  [
    [
      'the van and the oven together in one clip, and the stars as a separate one. Both wide, please',
    ],
    'van + oven 16:9, stars',
  ],
  [
    ['the van as a clip, a summary of 2 minutes for YouTube and a teaser for Instagram'],
    'van, 8 any 16:9 about 2 minutes, 3 any 15 to 30 seconds',
  ],
  [
    ['a best-of of a minute and a teaser', 'the teaser square, and the best-of 30 seconds'],
    '5 any about 30 seconds, 3 any 1:1 15 to 30 seconds',
  ],
  [['a clip about the van and a trailer', 'no trailer after all'], 'van'],
  [
    ['we need one trailer (16:9, 30s) plus the three strongest clips as reels'],
    '5 any 16:9 about 30 seconds, another, another, another',
  ],
  [['2 clips and a trailer', 'only the trailer, no clips'], '3 any 15 to 30 seconds'],
  [
    ['a clip about the van and a trailer', 'other stories for the trailer'],
    'van, 3 any 15 to 30 seconds',
  ],
  [['a clip about the van', 'and a 10 second teaser too'], 'van, 2 any about 10 seconds'],
  [
    [
      'a clip about the van and one long one where funny mishaps come one after the other, three or so',
    ],
    'van, 3 funny mishaps',
  ],
  // What is right stays, and so does whatever else is planned.
  [
    [
      'the van, the stars and the oven',
      'The van and the stars are just right. But the third should be several stories in one video, say the oven and the trumpet',
    ],
    'van, stars, oven + trumpet',
  ],
  [
    [
      'the van and the oven',
      'no no, the oven stays! Two videos: the oven, and one video with the stars and the trumpet',
    ],
    'oven, stars + trumpet',
  ],
])('after %j, a first plan has %s', (texts, plan) => {
  // The whole line is compared, so a changed order of stories or clips fails as surely as a
  // missing one.
  expect(planTold(after(texts, NOTHING))).toBe(plan)
})

// Here "ring" and "roof" are project ids of finished clips, while the other names are stories. A
// finished clip that a plan keeps is not told, so "ring + van + oven" does not say what becomes of
// the ring clip itself. One that is to change or go is told with what it becomes, as in "ring
// replaced".
test.each([
  [['add the van bit and the oven bit to the ring clip'], 'ring + van + oven'],
  [['put the trumpet story at the start of the roof one'], 'trumpet + roof'],
  [['one clip out of the roof, the van and the stars, stars first'], 'stars + roof + van'],
  [['one video of the van and the stars', 'and the oven too'], 'van + stars + oven'],
  [['one clip out of the roof and the van', 'the van first'], 'van + roof'],
  [['merge the ring one with the oven story'], 'ring + oven'],
  [['one clip out of the roof and the van', 'the oven instead of the van'], 'roof + oven'],
  [
    ['one clip out of the roof and the van', 'and one more clip about the stars'],
    'stars, roof + van',
  ],
  [['drop the ring one, and the van and the stars as one video'], 'ring replaced, van + stars'],
  // What is said in the clip itself is a sentence of it.
  [['join the ring one and the roof one'], 'ring + roof'],
  [['a short teaser, just the best line from each, one vid'], 'ring + roof 15 to 30 seconds'],
  [['one line each from the ring and the van, all in one video'], 'ring + van 15 to 30 seconds'],
  [['something short that makes people curious about the episode'], '3 any 15 to 30 seconds'],
  [['now the teaser', 'make it a teaser of 10 seconds'], '3 any about 10 seconds'],
  [['the roof one wide, and a highlight reel'], 'roof changed, 5 any'],
])('after %j, a plan beside finished clips has %s', (texts, plan) => {
  expect(planTold(after(texts, MADE))).toBe(plan)
})

// These come close to wanting stories together. In `wantsStoriesTogether`, "4 clips" rules it out
// before "together" is looked at, and "together a" is no match because an article follows.
test.each([
  'put together a clip about the van',
  'a clip of the van and a clip of the oven',
  '4 clips all together',
  'a summary of the film',
  'add captions to the ring clip',
])('“%s” puts no stories together', (text) => {
  // Any text with the letters "ring" starts from the finished clips, even where they are only part
  // of a longer word.
  const there = text.includes('ring') ? MADE : NOTHING
  // A wish without clips counts as joining nothing. Whatever else the text plans is not checked
  // here.
  expect(after([text], there).clips?.some(({ joins }) => joins) ?? false).toBe(false)
})
