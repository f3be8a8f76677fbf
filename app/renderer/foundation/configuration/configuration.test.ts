/*
 * Pins down how raw build values become settings, which names an invalid build reports, and how
 * feature homes, fallback names and authorization messages are read. The cases on build values go
 * through the real parse and the mapping together, with the required variables added. The test of
 * getAppConfig depends on the environment of the test run instead.
 */
import { describe, expect, test } from 'vitest'

import { appConfigOf, appEnvironment, appTarget, featureHomePath } from './app-config.ts'
import { InvalidEnvironmentError, parseBuildEnvironment } from './build-environment.ts'
import { getAppConfig, parseSocialAuthMessage } from './index.ts'

/**
 * Without these two the parse throws. A case can replace them, since its own values are spread
 * last.
 */
const REQUIRED = {
  VITE_CDN_BASE_URL: 'https://cdn.example',
  VITE_INTERNAL_EMAIL_DOMAINS: '@kavrix.example',
}

/**
 * Development keeps the production overrides out, so these cases see the common settings alone.
 */
function configOf(values: Record<string, string>) {
  return appConfigOf(parseBuildEnvironment({ ...REQUIRED, ...values }), 'development')
}

describe('the configuration', () => {
  test('is built once from the values of this build', () => {
    // Needs a valid CDN address and internal domains in the environment of the test run, or the
    // parse throws here.
    expect(getAppConfig().CDN_BASE_URL).toMatch(/^https:/)
    // toBe compares identity, so an equal but newly built object would fail.
    expect(getAppConfig()).toBe(getAppConfig())
  })

  test('keeps the API base as given and trims the static assets base', () => {
    const config = configOf({
      VITE_API_BASE: 'https://api.example/',
      VITE_STATIC_ASSETS_BASE: 'https://static.example//',
    })
    expect(config.API_BASE).toBe('https://api.example/')
    expect(config.STATIC_ASSETS_BASE).toBe('https://static.example')
    // A variable set to blank has to give the same default as one left out.
    expect(configOf({ VITE_API_BASE: '' }).API_BASE).toBe(configOf({}).API_BASE)
  })

  test('reads lists without their blanks', () => {
    // An empty list must not fall back to the default features.
    expect(configOf({ VITE_FEATURES: ' , ' }).FEATURES).toEqual([])
    expect(configOf({ VITE_FEATURES: 'projects, assistant' }).FEATURES).toEqual([
      'projects',
      'assistant',
    ])
    expect(
      configOf({ VITE_INTERNAL_EMAIL_DOMAINS: '@Kavrix.example , @staff.example' })
        .INTERNAL_EMAIL_DOMAINS,
    ).toEqual(['@kavrix.example', '@staff.example'])
    expect(
      configOf({ VITE_INTERNAL_ACCOUNT_EMAILS: 'Ada@home.example, ' }).INTERNAL_ACCOUNT_EMAILS,
    ).toEqual(['ada@home.example'])
  })

  test.each([
    [{ VITE_WEB_URL: 'https://web.example' }, 'https://web.example'],
    [
      { VITE_WEB_URL: 'https://web.example', VITE_PUBLIC_WEB_URL: 'https://www.example' },
      'https://www.example',
    ],
  ])('a shipped build shows phones the website of %o', (values, website) => {
    const settings = parseBuildEnvironment({ ...REQUIRED, ...values })
    expect(appConfigOf(settings, 'production').WEB_URL).toBe(website)
  })

  // A trailing comma is refused for the internal domains though other lists allow it, and a
  // variable the config doesn't use still stops the parse when its value is invalid.
  test.each([
    [{ VITE_CDN_BASE_URL: '' }, ['VITE_CDN_BASE_URL']],
    [{ VITE_FEATURES: 'projects,cooking,sewing' }, ['VITE_FEATURES']],
    [{ VITE_INTERNAL_EMAIL_DOMAINS: '@kavrix.example,' }, ['VITE_INTERNAL_EMAIL_DOMAINS']],
    [{ VITE_DEPLOYMENT_ENVIRONMENT: 'staging' }, ['VITE_DEPLOYMENT_ENVIRONMENT']],
    [
      { VITE_CDN_BASE_URL: 'nowhere', VITE_INTERNAL_EMAIL_DOMAINS: 'kavrix' },
      ['VITE_CDN_BASE_URL', 'VITE_INTERNAL_EMAIL_DOMAINS'],
    ],
  ])('names each failing variable once: %o', (values, variables) => {
    // Given an error object, toThrow compares the message, so both the names and their order
    // count.
    expect(() => configOf(values)).toThrow(new InvalidEnvironmentError(variables))
  })
})

test('the home is that of the first enabled feature in the fixed order', () => {
  // projects comes first in the argument, yet the home of assistant wins.
  expect(featureHomePath(['projects', 'assistant'])).toBe('/home')
  expect(featureHomePath(['credits'])).toBeNull()
})

test('unknown names fall back to the web target and the development environment', () => {
  // appTarget without an argument reads the build's own variable, so the first value holds only
  // while the test run leaves it unset or set to desktop.
  expect([appTarget(), appTarget('web'), appTarget('console')]).toEqual(['desktop', 'web', 'web'])
  expect([appEnvironment(), appEnvironment('moon')]).toEqual(['production', 'development'])
})

// Extra fields are dropped, and a state that is a number or missing becomes null without failing
// the message. A code message without its code, or a bare text, reads as null.
test.each([
  [
    { type: 'TIKTOK_CODE', code: 'c', state: 7, extra: true },
    { type: 'TIKTOK_CODE', code: 'c', state: null },
  ],
  [
    { type: 'YOUTUBE_ERROR', error: 'denied' },
    { type: 'YOUTUBE_ERROR', error: 'denied' },
  ],
  [
    { type: 'TIKTOK_CODE', code: 'c' },
    { type: 'TIKTOK_CODE', code: 'c', state: null },
  ],
  [{ type: 'TWITCH_CODE' }, null],
  ['TWITCH_CODE', null],
])('an authorization message %o reads as %o', (message, expected) => {
  expect(parseSocialAuthMessage(message)).toEqual(expected)
})
