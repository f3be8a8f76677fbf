/*
 * Checks how video links are recognised, keyed and taken out of a text, through the functions that
 * the index exports. Most cases are tables of an input and its expected result. The links use
 * made-up ids in the shape that the parser demands, so nothing is fetched.
 */
import { expect, test } from 'vitest'

import {
  extractVideoLinks,
  newVideoLinks,
  parseVideoLink,
  videoLinkKey,
  youtubeHqThumbnailUrl,
  youtubeIdOfLink,
  youtubeThumbnailUrl,
} from './index.ts'

/**
 * The id has exactly eleven characters and includes both an underscore and a hyphen, the two signs
 * allowed besides letters and digits.
 */
const LINK = 'https://youtu.be/abcDEF123_-'

// The null rows each break one rule: an id of ten characters, a further path segment, no scheme, a
// scheme other than http or https, a host that merely begins like YouTube's, and a channel page.
test.each([
  [` ${LINK}/ `, 'youtube:abcDEF123_-'],
  ['https://WWW.YouTube.com/watch?list=x&v=abcDEF123_-&t=4', 'youtube:abcDEF123_-'],
  ['http://m.youtube.com/shorts/abcDEF123_-', 'youtube:abcDEF123_-'],
  ['https://m.twitch.tv/videos/12/?t=1', 'twitch:twitch.tv/videos/12'],
  ['https://www.twitch.tv/some_one/clip/A-b', 'twitch:twitch.tv/some_one/clip/A-b'],
  ['https://clips.twitch.tv/A-b', 'twitch:clips.twitch.tv/A-b'],
  ['https://youtube.com/watch?v=abcDEF123_', null],
  [`${LINK}/more`, null],
  ['youtu.be/abcDEF123_-', null],
  ['ftp://youtu.be/abcDEF123_-', null],
  ['https://youtube.com.evil.example/watch?v=abcDEF123_-', null],
  ['https://twitch.tv/some_one', null],
])('%s has the key %s', (text, key) => {
  const link = parseVideoLink(text)
  expect(link && videoLinkKey(link)).toBe(key)
})

// The placeholder appears only between two words of the same line. In "make clips from LINK." no
// word follows the link, so it just disappears, and a line that held nothing but a link is dropped
// whole.
test.each([
  [LINK, ''],
  [`make clips from ${LINK} please`, 'make clips from this video please'],
  [`make clips from ${LINK}.`, 'make clips from.'],
  [`${LINK}, make clips`, 'make clips'],
  [`cut (${LINK}) short`, 'cut (this video) short'],
  [`first\n${LINK}\n\n… et après ?`, 'first\n\n… et après ?'],
])('%j becomes %j', (text, rest) => {
  // The expected link has no brackets, comma or full stop around it, since those stay with the
  // text.
  expect(extractVideoLinks(text, 'this video')).toEqual({
    rest,
    links: [{ source: 'youtube', link: LINK }],
    hasNonVideoPlatformLink: false,
  })
})

// When sending, a word before the link is enough for the placeholder, but it is still required: a
// text that begins with its link, or consists of links alone, gets none.
test('only a text that is being sent ends with a word for its video', () => {
  const restOf = (text: string) => extractVideoLinks(text, 'this video', true).rest
  expect([`make clips from ${LINK}.`, `${LINK}, 2 clips`, `${LINK}\n${LINK}`].map(restOf)).toEqual([
    'make clips from this video.',
    '2 clips',
    '',
  ])
})

// Each star stands for one video, and the list says in the same order whether it is an example.
// Examples are left in the text and missing from the links.
test.each([
  ['edit it in the style of *, with 3 clips from *', [true, false]],
  ['make it like this one:\n*', [true]],
  ["I'd like 3 clips from * in a bold style", [false]],
  ['something like 3 clips, they should come from *', [false]],
  ['3 clips, for example from *', [false]],
  ['use * as a reference', [true]],
  ['hazlo como este vídeo: * y por ejemplo 2 clips de *', [true, false]],
  ['comme d’habitude : *', [false]],
  ['dans le style de *', [true]],
  ['montalo come * e 2 clip da *', [true, false]],
  ['como sempre: * (e * como referência)', [false, true]],
])('of the videos in %j, %j are examples, and stay', (text, examples) => {
  // The counter becomes the last digit of each id and fills it to eleven characters. That digit
  // later tells which stars were taken, so a row can hold at most nine.
  let count = 0
  const linked = text.replaceAll('*', () => `https://youtu.be/abcDEF123_${++count}`)
  const { links, hasNonVideoPlatformLink } = extractVideoLinks(linked, 'it')
  const taken = links.map(({ link }) => Number(link.at(-1)))
  expect(examples.map((_, at) => !taken.includes(at + 1))).toEqual(examples)
  expect(hasNonVideoPlatformLink).toBe(false)
})

test('a YouTube video has a picture in two sizes', () => {
  const pictures = 'https://i.ytimg.com/vi/abcDEF123_-'
  expect(youtubeThumbnailUrl('https://youtu.be/abcDEF123_-')).toBe(`${pictures}/mqdefault.jpg`)
  expect(youtubeHqThumbnailUrl('abcDEF123_-')).toBe(`${pictures}/hqdefault.jpg`)
  expect(youtubeThumbnailUrl('no link')).toBeNull()
})

// The plain link and the /live/ one share an id and therefore a key. Extraction returns both, and
// newVideoLinks keeps one, or none if that video is already known.
test('a channel address stays in the text, and each video counts once', () => {
  const text = `see https://youtube.com/@me ${LINK} https://youtube.com/live/abcDEF123_-`
  const { links, ...extracted } = extractVideoLinks(text, 'it')
  expect(extracted).toEqual({ rest: 'see https://youtube.com/@me', hasNonVideoPlatformLink: true })
  expect([newVideoLinks(links, []).length, newVideoLinks(links, [links[1]!]).length]).toEqual([
    1, 0,
  ])
  // A one-letter id is accepted in this loose reading, while the "videos" in a channel's path is
  // not mistaken for an id.
  expect(
    ['https://youtube.com/live/x', 'https://youtube.com/@me/videos'].map(youtubeIdOfLink),
  ).toEqual(['x', null])
})
