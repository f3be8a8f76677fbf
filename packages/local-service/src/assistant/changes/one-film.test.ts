import { expect, test } from 'vitest'

import { converse } from '../../judged/converse.ts'

const sent = (seconds: number, count = 3): string =>
  `«${Array.from({ length: count }, (_, at) => `shot ${at + 1}.mp4 ${seconds}`).join(', ')}»`

const SHOTS = sent(10, 10)
const LESSON = sent(540)

test.each([
  [SHOTS, 'Make a wedding video from these clips', '1 film of all 10 videos, each whole'],
  [SHOTS, 'Can you do a nice film of our trip?', '1 film of all 10 videos, each whole'],
  [SHOTS, 'a 30 second reel', '1 film of all 10 videos, about 30 seconds long'],
  [LESSON, 'Combine the three parts into one video', '1 film of all 3 videos, each whole'],
  [LESSON, 'the highlights', '1 film of all 3 videos, about 60 seconds long'],
  [LESSON, 'a film of our holiday', '1 film of all 3 videos, about 3 minutes long'],
  // Clips stay clips.
  [SHOTS, '3 clips', '3 clips of the strongest moments'],
  [LESSON, 'one clip', '1 clip of the strongest moments'],
  [SHOTS, 'one clip per film', '10 clips of the strongest moments, one from each video'],
  [LESSON, '2 clips of each video', '6 clips of the strongest moments, 2 from each video'],
  [LESSON, 'a clip about bees', '1 clip about bees'],
  [LESSON, 'edit each video separately', '3 films, one of each video'],
  [SHOTS, '4 shorts for tiktok, one from each', '4 clips of the strongest moments'],
  [LESSON, '3 clips from each talk', '9 clips of the strongest moments, 3 from each video'],
  [LESSON, '3 teasers', '3 teasers, one of each video'],
  [
    LESSON,
    'a two minute summary of each lecture',
    '3 summaries, one of each video, each about 2 minutes long',
  ],
  [LESSON, 'one film, 10 seconds of each', '1 film of all 3 videos, about 30 seconds long'],
  // Some of them
  [
    LESSON,
    'One film of the first and the last video',
    '1 film from “shot 1” and “shot 3”, each whole',
  ],
  [
    LESSON,
    '2 clips from shot 1 and shot 2',
    '2 clips of the strongest moments from “shot 1” and “shot 2”',
  ],
])('%s %s', (films, text, plan) => {
  const { plan: told, brief } = converse([`${films} ${text}`])
  expect(told).toBe(plan)
  expect(brief!.outputs).toBe(Number(/^\d+/.exec(plan)![0]))
})

test('where nobody can tell what several films become, one film of all is offered first', () => {
  const { card } = converse([`${LESSON} edit these`])
  const [one, each] = (card as { options: { label: string; reply: string }[] }).options
  expect(one!.label).toBe('One film of all 3')
  const after = (reply: string) => converse([`${LESSON} edit these`, reply]).plan
  expect(after(one!.reply)).toBe('1 film of all 3 videos, each whole')
  expect(after(each!.reply)).toBe('3 films, one of each video')
})

test('messages change which films a plan holds, and it tells them before anybody pays', () => {
  const after = (...messages: string[]) => {
    const { plan, brief } = converse([`${LESSON} Merge these`, ...messages])
    return [plan, brief?.media.map((id) => id.slice(-1)).join('')]
  }
  expect(after('leave out shot 1')).toEqual(['1 film from “shot 2” and “shot 3”, each whole', '23'])
  expect(after('only the last two', 'and the first one back in')[1]).toBe('123')
  expect(after('start', 'leave out the second video')[1]).toBe('13')
  expect(after('leave out the second', 'undo that')[1]).toBe('123')
  expect(after('leave out the second', 'actually keep the second')[1]).toBe('123')
  const { plan } = converse([`${SHOTS} merge these`, 'without the fourth clip'])
  expect(plan).toBe('1 film of all 10 videos but “shot 4”, each whole')
  expect(after('only the last two', 'no, all 3 please')[1]).toBe('123')
  expect(after('no, one each')).toEqual(['3 films, one of each video', '123'])
})

test('a film that comes later can take the place of the first, or join it', () => {
  const after = (...messages: string[]) => converse(['«a.mp4 600» 3 clips', ...messages]).plan
  expect(after('«b.mp4 600» take this one instead')).toBe(
    '3 clips of the strongest moments from “b”',
  )
  expect(after('start', '«b.mp4 600» combine it with the first one')).toBe(
    '1 film of all 2 videos, each whole',
  )
  expect(after('start', '«b.mp4 600, c.mp4 600» join these')).toBe(
    '1 film of all 2 videos, each whole',
  )
})

test('a film that was late joins the one before, and further ones become a film of their own', () => {
  const PARTY = ['«sue.mp4 40, bob.mp4 55» one video of these', 'start']
  const after = (...messages: string[]) => converse([...PARTY, ...messages]).brief?.media
  expect(after('«mary.mp4 45» mary was late, put her before bob')).toEqual(['sue', 'mary', 'bob'])
  expect(after('«mary.mp4 45» use this instead of bob')).toEqual(['sue', 'mary'])
  const others = '«cake.mp4 40, dance.mp4 50» and these are from yesterday, also one film'
  expect(after(others)).toEqual(['cake', 'dance'])
  expect(after(others, 'start', 'now all in one')).toEqual(['sue', 'bob', 'cake', 'dance'])
})

test('so many clips of each film stay so many when films come or go', () => {
  const after = (...messages: string[]) =>
    converse([`${LESSON} 2 clips of each video`, ...messages]).plan
  expect(after('without the second video')).toMatch(/^4 clips/)
  expect(after('«late.mp4 600» this one, too')).toMatch(/^8 clips/)
  expect(after('start', '«next.mp4 600» the same again')).toMatch(/^2 clips .* from “next”/)
  expect(after('5 clips', 'without the second video')).toMatch(/^5 clips/)
  expect(after('but 3 from shot 2')).toBe(
    '7 clips, 2 from “shot 1”, 3 from “shot 2”, and 2 from “shot 3”',
  )
})
