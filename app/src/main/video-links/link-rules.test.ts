/*
 * Pins down which links count as YouTube or Twitch recordings and which file names come from a
 * title and an id. All of it is plain text in and a value out, so no file or network is touched.
 */
import { expect, test } from 'vitest'

import { isTwitchRecordingUrl } from './twitch-url.ts'
import { videoLinkFileNameOf } from './video-link-file-name.ts'
import { isYoutubeUrl } from './youtube-url.ts'

test.each([
  ['https://www.youtube.com/watch?v=abc', true],
  ['http://M.YouTube.com:8080/playlist?list=x', true],
  ['https://youtu.be/abc', true],
  ['https://www.youtube-nocookie.com/embed/abc', true],
  ['https://youtube.com.example.org/watch?v=abc', false],
  ['https://youtube.com@example.org/watch?v=abc', false],
  ['ftp://youtube.com/watch', false],
  ['youtube.com/watch?v=abc', false],
  ['--exec=ls', false],
])('YouTube: %s is %s', (text, expected) => {
  expect(isYoutubeUrl(text)).toBe(expected)
})

test.each([
  ['https://clips.twitch.tv/Some-Clip_1/', true],
  ['https://m.twitch.tv/videos/123?t=1h', true],
  ['https://www.twitch.tv/a_channel/clip/Some-Clip', true],
  ['https://www.twitch.tv/a_channel', false],
  ['https://www.twitch.tv/videos/abc', false],
  ['https://clips.twitch.tv/', false],
  ['https://clips.twitch.tv/videos/123', false],
  ['https://www.youtube.com/videos/123', false],
])('Twitch: %s is %s', (text, expected) => {
  expect(isTwitchRecordingUrl(text)).toBe(expected)
})

// A title that leaves nothing usable gives the id alone. The emoji takes two UTF-16 units, of
// which only one would fit into 120, so it is dropped whole.
test.each([
  ['What? A/B test...', 'What A B test [abc].mp4'],
  ['  many\t\n  blanks  ', 'many blanks [abc].mp4'],
  ['<"?*">. .', 'abc.mp4'],
  ['a'.repeat(130), `${'a'.repeat(120)} [abc].mp4`],
  [`${'a'.repeat(119)}😀`, `${'a'.repeat(119)} [abc].mp4`],
  ['映'.repeat(80), `${'映'.repeat(79)} [abc].mp4`],
])('the title %j gives the file %j', (title, name) => {
  expect(videoLinkFileNameOf({ id: 'abc', title }, '.mp4')).toBe(name)
  // Leaves room for a number within 255 bytes: 79 characters of 3 bytes make 237, and ` [abc]
  // (999).mp4` adds 16, which gives 253. An 80th would give 256.
  expect(Buffer.byteLength(name.replace('.mp4', ' (999).mp4'))).toBeLessThan(256)
})

test('an id cannot lead out of the library', () => {
  const id = '../../wedding'
  expect(videoLinkFileNameOf({ id, title: '?' }, '.mp4')).toBe('.._.._wedding.mp4')
  expect(videoLinkFileNameOf({ id, title: 'A' }, '.mp4')).toBe('A [.._.._wedding].mp4')
})
