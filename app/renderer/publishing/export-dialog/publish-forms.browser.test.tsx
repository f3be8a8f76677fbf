import { toast } from 'sonner'
import { afterEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { ApiError, type Domain, type Session, type User } from '../../foundation/api/index.ts'
import { type DesktopApp, DesktopAppContext } from '../../foundation/desktop-app/index.ts'
import { SessionProvider, useUser } from '../../foundation/session/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { ExportJobsProvider } from '../jobs/index.ts'
import { RepublishProvider } from '../republish/index.ts'
import { ExportDialog } from './export-dialog.tsx'

const CLIP = {
  id: 'clip',
  name: 'Walk',
  width: 1080,
  height: 1920,
  durationSeconds: 20,
  posterUrl: null,
  exportedProject: null,
}
const RENDER = { id: 'render', status: 'READY', videoUrl: '/video.mp4', revision: 1 }
const SUGGESTION = {
  status: 'READY',
  suggestionId: 'suggestion',
  tiktok: { caption: 'Suggested' },
  youtube: { title: 'Title', description: 'Suggested' },
}
const NEXT_SLOT = '2099-05-02T12:00:00.000Z'

afterEach(() => void toast.dismiss())

const button = (name: string | RegExp) => page.getByRole('button', { name })
const shown = (text: string) => expect.element(page.getByText(text)).toBeVisible()

/** Both clicks come before the first one can be drawn. */
async function clickTwice(name: string): Promise<void> {
  await expect.element(button(name)).toBeEnabled()
  const element = button(name).element() as HTMLElement
  element.click()
  element.click()
}

async function choose(field: string, option: string): Promise<void> {
  await page.getByRole('combobox', { name: field }).click()
  await page.getByRole('option', { name: option }).click()
}

const refusal = (status: number, code: string, more: object = {}) =>
  new ApiError({ status, code, errors: [{ code, message: code, ...more }] })

/** `answer` may refuse a post by throwing. */
async function openForm(row: RegExp, answer: (count: number) => void = () => {}) {
  await page.viewport(1440, 1000)
  const service = { posts: [] as object[], republished: [] as unknown[], status: 'ACTIVE' }
  const userOf = () => {
    const link = { status: service.status, canPublish: true, name: 'koala' }
    return { socialNetworks: { tiktok: link, youtube: link } } as User
  }
  const failed = [{ id: 'old', platform: 'TIKTOK', title: 'An old post', failedAt: null }]
  const domain = {
    config: { INSTAGRAM_CLIENT_ID: '' },
    getUserContext: () => ({ fetchMe: async () => userOf() }),
    getPostSuggestionsContext: () => ({ suggest: async () => SUGGESTION }),
    getProjectsContext: () => ({
      get: async () => ({ headRevision: 1, document: { url: '' } }),
      readDocument: async () => ({ timeline: {} }),
    }),
    getProjectRendersContext: () => ({ request: async () => RENDER, get: async () => RENDER }),
    getCalendarContext: () => ({
      getPublicationLimits: async () => ({ exceeded: false }),
      getRepublishablePublications: async () => (service.republished.length < 2 ? failed : []),
      republishPublication: async (_id: string, scheduleAt?: string) => {
        if (service.republished.push(scheduleAt) === 1) throw DAILY_LIMIT
      },
    }),
    getSocialsContext: () => ({
      publishRender: async (post: object) => {
        const count = service.posts.push(post)
        // No service answers before the form has looked for fields to mend.
        await new Promise(requestAnimationFrame)
        answer(count)
        return []
      },
    }),
  } as unknown as Domain
  const desktopApp = {
    isDesktopApp: true,
    openWebPage: async () => void (service.status = 'ACTIVE'),
    googleAuthorization: { isAvailable: () => false },
  } as unknown as DesktopApp
  mountScreen(
    <DesktopAppContext value={desktopApp}>
      <SessionProvider initialSession={{ accessToken: 'token' } as Session} initialUser={userOf()}>
        <RepublishProvider>
          <ExportJobsProvider>
            <ExportDialog project={CLIP} revision={1} intent={null} open onOpenChange={() => {}} />
          </ExportJobsProvider>
        </RepublishProvider>
        <TiktokStatus />
      </SessionProvider>
    </DesktopAppContext>,
    domain,
  )
  await button(row).click()
  await expect.element(page.getByRole('textbox', { name: 'Description' })).toHaveValue('Suggested')
  return service
}

const DAILY_LIMIT = refusal(409, 'TiktokDailyPostLimitReachedException', {
  details: { nextAvailableAt: NEXT_SLOT },
})

function TiktokStatus() {
  return <p>{useUser().user?.socialNetworks.tiktok?.status}</p>
}

test('a branded TikTok post is made public, and moves to the next slot at a daily limit', async () => {
  const { posts } = await openForm(/TikTok/, (count) => {
    if (count === 1) throw DAILY_LIMIT
  })
  await choose('Visibility', 'Just me')
  await button('Done').click()
  await shown('This field is required')
  await expect.element(page.getByRole('combobox', { name: 'Type' })).toHaveFocus()
  await choose('Type', 'News')
  await page.getByRole('switch').click()
  await expect.element(button('Done')).toBeDisabled()
  await page.getByText('Branded content').click()
  await button('Done').click()
  await shown('TikTok daily limit')
  await button('Done').click()
  await shown('Post scheduled')

  const tiktokData = { privacyLevel: 'PUBLIC_TO_EVERYONE', brandContentToggle: true }
  expect(posts).toMatchObject([{ tiktokData }, { tiktokData, scheduleAt: NEXT_SLOT }])
  expect(posts[0]).not.toHaveProperty('scheduleAt')
})

test('a title that YouTube refused is not sent again, and a lost answer invites no retry', async () => {
  const { posts } = await openForm(/YouTube/, (count) => {
    throw count === 1
      ? refusal(400, 'InvalidYoutubeMetadataException', { field: 'title' })
      : refusal(0, 'network')
  })
  const heading = page.getByRole('heading', { name: 'YouTube Shorts post details' })
  await expect.element(heading).toHaveFocus()
  await choose('Visibility', 'Unlisted')
  await choose('Category', 'Music')
  await button('Done').click()
  await shown("YouTube didn't accept this text. Edit it and try again.")
  await expect.element(heading).toHaveFocus()
  await button('Done').click()
  await page.getByRole('textbox', { name: 'Title' }).fill('Better')
  await button('Done').click()
  await shown("We couldn't confirm this post. Check the calendar before you try again.")
  expect(posts).toMatchObject([
    { youtubeData: { title: 'Title' } },
    { youtubeData: { title: 'Better' }, suggestionId: 'suggestion' },
  ])
  await button('Dismiss notification').click()
  await expect.element(page.getByText(/couldn't confirm this post\./)).not.toBeInTheDocument()
})

test('a connection that expires during the wait is repaired, and its failed post sent again', async () => {
  const service = await openForm(/TikTok/, () => {
    service.status = 'INVALID'
    throw refusal(409, 'SocialNetworkDisconnectedException')
  })
  await choose('Visibility', 'Just me')
  await choose('Type', 'News')
  await button('Done').click()
  await expect.element(page.getByText('INVALID')).toBeInTheDocument()
  await button('Reconnect').click()
  await expect
    .poll(() => {
      window.dispatchEvent(new Event('focus'))
      return page.getByText('An old post').query()
    })
    .not.toBeNull()

  await clickTwice('Publish now')
  await shown('TikTok daily limit')
  await clickTwice('Schedule')
  await expect.element(page.getByText('An old post')).not.toBeInTheDocument()
  expect(service.republished).toEqual([undefined, NEXT_SLOT])
})
