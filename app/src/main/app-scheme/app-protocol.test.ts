import { createHash } from 'node:crypto'
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import type { SchemeHandler } from '@kavrix/desktop-shell'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { desktopConfig } from '../desktop-config.ts'
import { createAppProtocolHandler } from './app-protocol.ts'
import { resolveStaticTarget } from './static-path.ts'

const START_DOCUMENT = `<html><script>one()</script>
<script type="module" data-entry>two("é")</script>
<script data-src="x">not hashed</script><script src="/assets/a.js"></script></html>`

let folder: string
let handle: SchemeHandler

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kavrix-page-'))
  await mkdir(join(folder, 'assets/folder.js'), { recursive: true })
  await writeFile(join(folder, 'index.html'), START_DOCUMENT)
  await writeFile(join(folder, 'other.html'), '<script>three()</script>')
  await writeFile(join(folder, 'assets/style.css'), 'body {}')
  const config = desktopConfig({
    apiBase: 'https://api.example:8443/v1',
    cdnBaseUrl: 'https://cdn.example/files',
    errorReportDsn: 'https://key@reports.example/17',
  })
  handle = createAppProtocolHandler({ rendererDirectory: folder, config })
})

afterAll(() => rm(folder, { recursive: true }))

const get = async (url: string) => {
  const response = await handle(new Request(url))
  return { response, text: await response.text() }
}

test('serves the start document under the policy for every route', async () => {
  const { response, text } = await get('app://kavrix/editor/project-1?time=3')
  expect(text).toBe(START_DOCUMENT)
  expect(Object.fromEntries(response.headers)).toMatchObject({
    'content-type': 'text/html; charset=utf-8',
    'cache-control': 'no-cache',
  })
  const policy = response.headers.get('content-security-policy') ?? ''
  const hashOf = (script: string) =>
    `'sha256-${createHash('sha256').update(script).digest('base64')}'`
  expect(policy.split('; ')).toEqual([
    "default-src 'self'",
    `script-src 'self' 'wasm-unsafe-eval' blob: https://cdn.jsdelivr.net ${hashOf('one()')} ${hashOf('two("é")')}`,
    "style-src 'self' 'unsafe-inline' https://fonts.googleapis.com",
    "img-src 'self' data: blob: https: kvmedia:",
    "media-src 'self' data: blob: https: kvmedia:",
    "font-src 'self' data: https://fonts.gstatic.com",
    expect.stringMatching(
      /^connect-src 'self' data: blob: kvmedia: https:\/\/api\.example:8443 https:\/\/cdn\.example https:\/\/reports\.example https:\/\/storage/,
    ),
    "worker-src 'self' blob: https://cdn.jsdelivr.net",
    "frame-src 'none'",
    "object-src 'none'",
    "base-uri 'self'",
    "form-action 'self'",
  ])

  const other = await get('app://kavrix/other.html')
  expect(other.response.headers.get('content-security-policy')).toBe(policy)
})

test('streams assets with their type and length, without a policy', async () => {
  const { response, text } = await get('app://kavrix/assets/style.css')
  expect(text).toBe('body {}')
  expect(Object.fromEntries(response.headers)).toEqual({
    'content-type': 'text/css; charset=utf-8',
    'content-length': '7',
  })
})

test.each([
  'app://kavrix/assets/missing.js',
  'app://kavrix/assets/folder.js',
  'app://kavrix:80/',
  'app://other/',
])('answers 404 to %s', async (url) => {
  const { response, text } = await get(url)
  expect([response.status, text, [...response.headers]]).toEqual([404, '', []])
})

test.each([
  '/../secret.js',
  '/a/%2e%2e/b.js',
  '/a/..%2Fb.js',
  '/a%5Cb.js',
  '/a%00.js',
  '/%E0%A4.js',
])('refuses the path %s', (path) => expect(resolveStaticTarget('/page', path)).toBeUndefined())

test.each([
  ['/', '/page/index.html', true],
  ['/styles.css/', '/page/index.html', true],
  ['/.hidden', '/page/index.html', true],
  ['//a/./b.js', '/page/a/b.js', false],
  ['/old.HTML', '/page/old.HTML', false],
])('the path %s names %s', (path, filePath, isDocument) => {
  expect(resolveStaticTarget('/page', path)).toEqual({ filePath, isDocument })
})
