/*
 * Runs as a process of its own and puts the desktop platform to work for the tests: it serves a
 * page and a media file, answers messages from the page and opens one window. Schemes and message
 * handlers are registered before the window loads, so that the page finds them ready. The page can
 * steer later events through messages, such as the answer to a refused unload or a held quit,
 * which are kept in variables beside the window. A process that does not get the single instance
 * lock reports that and quits without a window.
 */
import { once } from 'node:events'
import { createReadStream } from 'node:fs'
import { join } from 'node:path'
import { Readable } from 'node:stream'

import { createChildProcesses } from '@kavrix/processes'

import { createDesktopPlatform } from '../index.ts'

/**
 * A small application for the tests of this layer. What happens to it is reported in lines of JSON;
 * `testSettings` comes from the test that starts it.
 */
type TestSettings = {
  servicesOfPage?: string[]
  hostMappings?: Record<string, string>
  mediaFile?: string
}

const testSettings = JSON.parse(process.env.TEST_SETTINGS ?? '{}') as TestSettings
/**
 * The media file is for this script alone. The other settings are spread last into the platform's
 * options, so a test can override the defaults there.
 */
const { mediaFile = '', ...platformSettings } = testSettings

/**
 * JSON leaves out an undefined value, so such a report carries just its event.
 */
const report = (event: string, value?: unknown): void => {
  process.stdout.write(`${JSON.stringify({ event, value })}\n`)
}

const platform = createDesktopPlatform({
  productName: 'Test application',
  version: '1.2.3',
  isPackaged: false,
  folder: import.meta.dirname,
  arguments: process.argv,
  icon: join(import.meta.dirname, 'icon.png'),
  page: { scheme: 'app', host: 'example' },
  ...platformSettings,
})
const { application, messages, schemes, dialogs } = platform

schemes.registerPrivileged([
  { scheme: 'app', bypassesContentSecurityPolicy: false },
  { scheme: 'media', bypassesContentSecurityPolicy: true },
])

/**
 * The redirect leads out of the application, so that a test can see how a navigation that turns
 * outside on its way is treated.
 */
const servePage = ({ url }: Request): Response => {
  if (url.endsWith('/redirect')) {
    return new Response(null, { status: 302, headers: { location: 'https://outside.test/' } })
  }
  return new Response('<!doctype html><title>Test page</title><h1>Test page</h1>', {
    headers: {
      'content-type': 'text/html',
      'content-security-policy': "default-src 'self' media: blob:; connect-src *",
    },
  })
}

/**
 * Serves the part of the file that the range header asks for, with both ends included. 'bytes=5-9'
 * reads five bytes, and 'bytes=5-' reads from the sixth byte to the end of the file. Without a
 * matching header, reading starts at 0 and has no end.
 */
const serveMedia = (request: Request): Response => {
  const [, start = '0', end = ''] =
    /bytes=(\d+)-(\d*)/.exec(request.headers.get('range') ?? '') ?? []
  const range = { start: Number(start), end: end ? Number(end) : Infinity }
  const file = createReadStream(mediaFile, range)
  // The stream also closes when the reader gives up early, and the count then shows how much had
  // been read from the file.
  file.once('close', () => report('media-closed', file.bytesRead))
  return new Response(Readable.toWeb(file) as ReadableStream, {
    status: 206,
    headers: { 'access-control-allow-origin': 'app://example', 'x-range': `${start}-${end}` },
  })
}

const openMainWindow = async (): Promise<void> => {
  const window = await platform.openWindow({
    width: 1200,
    height: 800,
    minimumWidth: 640,
    minimumHeight: 480,
    backgroundColor: '#203040',
    title: 'Test application',
    bridgeScript: join(import.meta.dirname, 'test-bridge.js'),
  })
  let question = Promise.withResolvers<boolean>()
  let holdsQuit = false
  messages.handle('answer-question', (_event, [overridesPage]) => {
    question.resolve(overridesPage === true)
  })
  messages.handle('hold-quit', () => {
    holdsQuit = true
  })
  messages.handle('open-files', ({ contents }) =>
    dialogs.openFiles(contents, {
      filters: [{ name: 'Text', extensions: ['txt'] }],
      allowsSeveral: true,
    }),
  )
  // Each refusal gets a fresh promise, because a settled one would answer the next question at
  // once. The handler above reads the variable when it is called and so resolves the latest
  // question.
  window.onUnloadRefused(() => {
    question = Promise.withResolvers()
    report('unload-refused')
    return question.promise
  })
  window.onReadyToShow(() => {
    report('ready-to-show')
    window.show()
  })
  window.contents.onNavigation((target) => {
    const isInside = target.url.startsWith('app://example/')
    if (!isInside) report('navigation', target)
    return isInside ? 'allow' : 'cancel'
  })
  window.contents.onNewWindowRequest((url) => report('new-window', url))
  window.contents.onFinishedLoading(() => report('loaded'))
  window.onRepeatedCrash(() => report('repeated-crash'))
  // A requested hold works for one quit. The flag is cleared before the second attempt, 20
  // milliseconds later, which would otherwise be held again.
  application.onAboutToQuit((quit) => {
    report('about-to-quit', platform.windows().length)
    if (!holdsQuit) return
    holdsQuit = false
    quit.hold()
    setTimeout(application.quit, 20)
  })
  await window.load('app://example/')
}

schemes.handle('app', servePage)
schemes.handle('media', serveMedia)
messages.answerSynchronously('version', () => application.version)
messages.handle('echo', (_event, args) => args)
messages.handle('fail', () => {
  throw new Error('The handler failed')
})
messages.handle('report', ({ senderFrame }, [event, value]) =>
  report(event as string, value ?? senderFrame?.url),
)
// The running sum stays below 65,536: 300 bytes of 255 add up to 76,500 and give 10,964. The page
// can compare length and sum without getting the bytes back.
messages.handle('sum', (_event, [name, bytes]) => {
  const sum = (bytes as Uint8Array).reduce((total, byte) => (total + byte) % 65_536, 0)
  return { name, length: (bytes as Uint8Array).length, sum }
})
messages.handle('length', (_event, [bytes]) => (bytes as Uint8Array).length)
messages.handle('publish', ({ contents }, [channel, payload]) => {
  contents.send(channel as string, payload)
})
messages.handle('start-child', async () => {
  // The shell's own child must end as well; the shell speaks once it has it.
  const child = createChildProcesses().spawn('/bin/sh', ['-c', 'sleep 600 & echo; wait'])
  await once(child.stdout!, 'data')
  return child.pid
})

if (await application.requestSingleInstanceLock()) {
  // Runs in the process that holds the lock. The first two arguments are dropped, as they are for
  // 'started' below, which leaves those that a test has added.
  application.onSecondInstance((args) => {
    const [window] = platform.windows()
    if (window?.isMinimized()) window.restore()
    window?.focus()
    report('second-instance', args.slice(2))
    report('is-loading', window?.contents.isLoading())
  })
  application.onAllWindowsClosed(application.quit)
  application.onQuitRefused(() => report('quit-refused'))
  report('started', application.arguments.slice(2))
  await openMainWindow()
} else {
  report('refused')
  application.quit()
}
