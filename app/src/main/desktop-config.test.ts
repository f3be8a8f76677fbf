/*
 * Checks how build values become a configuration and how library folders are derived, with no
 * files or network involved. Values go through `desktopConfig` first, and its result feeds
 * `googleDesktopClientOf`. The folder test is separate and works on plain paths.
 */
import { expect, test } from 'vitest'

import { desktopConfig, googleDesktopClientOf } from './desktop-config.ts'
import { libraryDirectoriesOf } from './library-directories.ts'

// An empty text must behave exactly like an absent key, so both calls have to give equal
// configurations, defaults included.
test('takes the empty text for a missing value, and only that', () => {
  const config = desktopConfig({ apiBase: '', cdnBaseUrl: '', googleDesktopClientId: '' })
  expect(config).toEqual(desktopConfig({}))
  expect(config).toMatchObject({
    webUrl: expect.stringMatching(/^https:/),
    apiBase: expect.stringMatching(/^https:/),
    isMacBuildSigned: false,
  })
  expect(config.cdnBaseUrl).toBeUndefined()
})

// 'api.example' has no scheme, so it is no URL. A blank text is not empty and so does not count as
// missing: ' ' fails as a URL, and '  ' is trimmed to nothing and fails the minimum length.
test.each([
  [{ apiBase: 'api.example' }, 'apiBase'],
  [{ errorReportDsn: ' ' }, 'errorReportDsn'],
  [{ googleDesktopClientId: '  ' }, 'googleDesktopClientId'],
])('refuses %o and names the value', (values, name) => {
  // A text given to `toThrow` matches part of the message, so the error has to contain the key of
  // the bad value.
  expect(() => desktopConfig(values)).toThrow(name)
})

test('offers Google sign-in only with both halves of the client', () => {
  // The spaces around the id are there to show trimming: the client below carries 'id'.
  const clientId = { googleDesktopClientId: ' id ' }
  expect(googleDesktopClientOf(desktopConfig(clientId))).toBeUndefined()
  const config = desktopConfig({ ...clientId, googleDesktopClientSecret: 'secret' })
  expect(googleDesktopClientOf(config)).toEqual({ clientId: 'id', clientSecret: 'secret' })
})

test('keeps the library with the videos, else with the application', () => {
  const userDataDirectory = '/data'
  expect(libraryDirectoriesOf({ videosDirectory: '/videos', userDataDirectory }).youtube).toBe(
    '/videos/Kavrix/YouTube',
  )
  expect(libraryDirectoriesOf({ videosDirectory: undefined, userDataDirectory })).toEqual({
    youtube: '/data/library/YouTube',
    twitch: '/data/library/Twitch',
    converted: '/data/library/Converted',
    recordings: '/data/library/Recordings',
  })
})
