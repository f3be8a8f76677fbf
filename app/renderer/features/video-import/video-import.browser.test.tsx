/*
 * Drives the attach menu in a real browser against a faked domain, from the plus button to the
 * calls that reach the service or the host. `openImport` mounts the menu in a form, walks to
 * "Import" by search and keyboard, and returns the mocks to check. The tests then cover connecting
 * a channel and importing part of a stream, the answers to refused links, and the desktop variant.
 */
import { toast } from 'sonner'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import {
  ApiError,
  type ChannelVideo,
  createDomain,
  type Domain,
  type Session,
  SocialImportError,
  type User,
} from '../../foundation/api/index.ts'
import { type DesktopApp, DesktopAppContext } from '../../foundation/desktop-app/index.ts'
import { SessionProvider } from '../../foundation/session/index.ts'
import { fixtures } from '../../testing/media-fixtures.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { AttachMenu, type AttachMenuProps } from './index.ts'
import type { ServerImport } from './server-import/index.ts'

// Toasts are global, so one left over could match a text in the next test.
afterEach(() => void toast.dismiss())

const HOUR_MS = 3_600_000
/**
 * A string has to match the whole name. Rows whose name goes on with a description are found by a
 * pattern instead.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
const text = (content: string) => expect.element(page.getByText(content, { exact: false }))

const videoOf = (title: string, durationMs: number): ChannelVideo => ({
  id: '7',
  title,
  durationMs,
  kind: 'archive',
  thumbnailUrl: '',
  importable: true,
  notImportableReason: null,
  publishedAt: undefined,
  isShort: false,
})

/**
 * Writes the details straight onto the error, so a test can name just the fields its refusal
 * needs.
 */
const refusal = (code: string, details = {}) =>
  Object.assign(new SocialImportError(new ApiError({ status: 422, code })), { details })

/** Opens "Import" of an attach menu, for a person whose Twitch channel is connected or not. */
async function openImport({
  isConnected = true,
  isByKeyboard = false,
  ...props
}: Partial<AttachMenuProps> & { isConnected?: boolean; isByKeyboard?: boolean } = {}) {
  // The search field is missing on phones and the steps below type into it, so the window must not
  // count as one.
  await page.viewport(1024, 680)
  // An object and not a plain value, because a test changes it after mounting, and the fakes below
  // read it at each call.
  const account = { isConnected }
  const twitch = { network: 'twitch', status: 'ACTIVE', canImport: true, canPublish: false }
  const me = async () =>
    ({
      id: 'u',
      socialNetworks: { twitch: account.isConnected ? twitch : null },
    }) as unknown as User
  // Serves both ways of importing, so a queued rejection hits whichever is called next. Without
  // one it answers with a started download.
  const startImport = vi.fn(async (..._given: unknown[]) => ({
    importId: 'i',
    mediaId: 'm',
    status: 'DOWNLOADING',
  }))
  const socials = {
    listConnections: async () => (account.isConnected ? [twitch] : []),
    // Three hours, well over the 45 minutes that the first test allows.
    listVideos: async () => ({
      videos: [videoOf('Long stream', 3 * HOUR_MS)],
      nextPageToken: null,
    }),
    importVideo: startImport,
    importFromUrl: startImport,
  }
  const domain = {
    ...createDomain(),
    getSocialsContext: () => socials,
    // The source of "First" and "Second", which the desktop test looks for in its picker.
    getConnectionsContext: () => ({
      getVideos: async () => ({
        videos: [
          { id: '1', title: 'First' },
          { id: '2', title: 'Second' },
        ],
      }),
    }),
    getUsersContext: () => ({ me }),
    getUserContext: () => ({ fetchMe: me }),
  } as unknown as Domain
  const openWebPage = vi.fn(async () => {})
  const desktopApp = {
    isDesktopApp: true,
    openWebPage,
    googleAuthorization: { isAvailable: () => false },
  } as unknown as DesktopApp
  const onImported = vi.fn()
  // Notices a submit that escapes from a dialog: React passes events from a portal up the
  // component tree, and thus to this form.
  const onComposerSubmit = vi.fn()
  mountScreen(
    <DesktopAppContext value={desktopApp}>
      <SessionProvider initialSession={{ accessToken: 'a' } as Session} initialUser={await me()}>
        <form onSubmit={onComposerSubmit}>
          <AttachMenu
            accept="video/*"
            projectId="p"
            onFilesPicked={() => {}}
            onImported={onImported}
            onRecord={() => {}}
            {...props}
          />
        </form>
      </SessionProvider>
    </DesktopAppContext>,
    domain,
  )
  if (isByKeyboard) {
    // A single Tab has to reach the button, so nothing focusable may come before it on the mounted
    // screen.
    await userEvent.keyboard('{Tab}')
    await expect.element(button('Add')).toHaveFocus()
    await userEvent.keyboard('{Enter}')
  } else await button('Add').click()
  // Both ways of opening must put the focus in the search field, or the typing below would go
  // elsewhere.
  await expect.element(page.getByRole('textbox', { name: 'Search…' })).toHaveFocus()
  await userEvent.keyboard('imp')
  // The locator names no entry and allows only one match, so this also proves that "imp" has
  // filtered out the others.
  await expect.element(page.getByRole('menuitem')).toHaveTextContent('Import')
  // The arrow key is one of those that pass from the search field to the menu.
  await userEvent.keyboard('{ArrowDown}')
  await expect.element(page.getByRole('menuitem')).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  return { account, startImport, onImported, onComposerSubmit, openWebPage }
}

test('a channel is connected in the browser, and a stream refused whole is imported in part', async () => {
  const { account, startImport, onImported, openWebPage } = await openImport({ isConnected: false })
  await button(/^Twitch/).click()
  await button('Connect Twitch').click()
  expect(openWebPage).toHaveBeenCalledWith('/settings/connections?reconnect=twitch')
  await button("I've connected it").click()
  // The check has to fail first, because the account is still unconnected at this point.
  await text("We can't see it connected yet").toBeVisible()
  account.isConnected = true
  // Imitates the return from the web browser. Nothing else is clicked before the stream shows up,
  // so the focus alone must make the connection be read again.
  window.dispatchEvent(new Event('focus'))

  await button(/Long stream/).click()
  // Queued before the click and used up by it, so the second import gets the normal answer.
  startImport.mockRejectedValueOnce(refusal('TOO_LONG', { maxDurationMs: 45 * 60_000 }))
  await button('Import').click()
  await text('Up to 45 minutes').toBeVisible()
  // One minute over the limit of 45, as long as the part starts at the beginning.
  await page.getByLabelText('End (minutes)').fill('46')
  await text('That part is too long').toBeVisible()
  await expect.element(button('Import')).toBeDisabled()
  // From 1.5 to 46 minutes is 44.5, which fits. In milliseconds that is 90,000 to 2,760,000, as
  // expected below.
  await page.getByLabelText('Start (minutes)').fill('1.5')
  await button('Import').click()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  expect(onImported).toHaveBeenCalledExactlyOnceWith({ mediaId: 'm', name: 'Long stream' })
  // The third argument holds the options. `toEqual` overlooks undefined fields, so the first call
  // matches although its `range` is there without a value.
  expect(startImport.mock.calls.map((given) => given[2])).toEqual([
    { kind: 'archive', projectId: 'p' },
    { kind: 'archive', projectId: 'p', range: { startMs: 90_000, endMs: 2_760_000 } },
  ])
})

test('each refusal of a link leads to its page or its toast, and the composer never sends', async () => {
  const onFilesPicked = vi.fn()
  const { startImport, onComposerSubmit } = await openImport({ onFilesPicked })
  await button(/^Paste a link/).click()
  // The rejection is queued before Enter sends the form, so each link meets its own refusal.
  const submit = async (link: string, failure: Error) => {
    startImport.mockRejectedValueOnce(failure)
    await page.getByRole('textbox', { name: 'Link' }).fill(link)
    await userEvent.keyboard('{Enter}')
  }
  await submit('nonsense', refusal('UNSUPPORTED_URL'))
  await text("We can't import from this link").toBeVisible()
  // 61 seconds are rounded up to 2 minutes, and this refusal shows a toast, not a page.
  await submit('https://twitch.tv/videos/1', refusal('VOD_NOT_READY', { retryAfterSeconds: 61 }))
  await text('ready in about 2 min').toBeVisible()
  // Title and length come from the details of the refusal, while the "abc" in the address checked
  // below is taken from the link.
  await submit(
    'https://youtu.be/abc',
    refusal('NEEDS_ORIGINAL_FILE', { title: 'My talk', durationMs: 33_000 }),
  )
  await text('My talk').toBeVisible()
  await expect
    .element(page.getByRole('link'))
    .toHaveAttribute('href', 'https://studio.youtube.com/video/abc/edit')

  // A real clip of 2 seconds, set against the 33 seconds of the refusal to provoke the warning.
  const video = await fetch(await fixtures.videoFixture({ width: 160, height: 90, seconds: 2 }))
  const file = new File([await video.blob()], 'other.mp4', { type: 'video/mp4' })
  // The search is limited to the dialog because the attach menu has a hidden file input of its own
  // outside it.
  await userEvent.upload(document.querySelector('[role=dialog] input[type=file]')!, file)
  await text('This file lasts 0:02 and the video lasts 0:33.').toBeVisible()
  // A file of the wrong length must be held back until the person confirms it.
  expect(onFilesPicked).not.toHaveBeenCalled()
  toast.dismiss()
  await button('Upload anyway').click()
  expect(onFilesPicked.mock.calls).toMatchObject([[[{ name: 'other.mp4' }]]])
  // Enter was pressed in the link form three times, and none of these submits may have reached the
  // surrounding form.
  expect(onComposerSubmit).not.toHaveBeenCalled()
})

test('on the desktop a link is tested in the dialog, and a channel’s video goes out as its link', async () => {
  const onDownloadLink = vi.fn()
  // A null `refusalStep` is all this path needs; the other members are absent, so a call to
  // `importLink` would throw.
  const serverImport = { refusalStep: null } as ServerImport
  await openImport({
    isByKeyboard: true,
    localSources: { onDownloadLink, onChannelVideoPicked: () => {}, serverImport },
  })
  await button(/^Twitch/).click()
  // The address of a channel and not of a video, so the dialog must reject it without calling
  // `onDownloadLink`.
  await page.getByRole('textbox', { name: /Twitch video/ }).fill('https://twitch.tv/someone')
  await button('Import').click()
  await text("That doesn't look like a link").toBeVisible()

  await button(/^Choose from my channel/).click()
  // Spaces and capitals must not matter: the text has to find "Second" and drop "First".
  await page.getByRole('textbox', { name: 'Search by title' }).fill(' SEC ')
  await expect.element(button(/First/)).not.toBeInTheDocument()
  await button(/Second/).click()
  await button('Next').click()
  // The picked video arrives as a link built from its id 2, and exactly once, so the rejected
  // address above was not passed on.
  expect(onDownloadLink).toHaveBeenCalledExactlyOnceWith(
    'twitch',
    'https://www.twitch.tv/videos/2',
    'Second',
  )
  // Polled because the dialogs may leave the page a little after the click; none of them may
  // remain.
  await expect.poll(() => document.querySelectorAll('[role=dialog]').length).toBe(0)
})
