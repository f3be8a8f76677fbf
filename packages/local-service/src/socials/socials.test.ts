import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'

import {
  channelVideoPageSchema,
  mediaRecordSchema,
  projectRenderSchema,
  projectSchema,
  projectsPageSchema,
  type Publication,
  publicationDetailSchema,
  publishedPublicationsSchema,
  publicationLimitsSchema,
  republishablePublicationsSchema,
  scheduledPublicationsSchema,
  socialImportStartSchema,
  userViewSchema,
} from '@kavrix/service-records'
import { afterAll, beforeAll, expect, test } from 'vitest'

import {
  renderedFilm,
  renderFilmOf,
  renderOwnFilm,
  requestFilmOf,
  uploadTake,
} from '../testing/test-film.ts'
import { startTestService, type TestClient, type TestService } from '../testing/test-service.ts'

let service: TestService
let client: TestClient

beforeAll(async () => {
  service = await startTestService()
  client = await service.signIn()
})
afterAll(() => service[Symbol.asyncDispose]())

const connect = (address: string, channel: Record<string, string>) =>
  fetch(`${address}/settings/connections`, { method: 'POST', body: new URLSearchParams(channel) })

/** The one that a new account has, and for which its sample posts are. */
const SAMPLE_CHANNEL = { network: 'tiktok', account: 'Sample channel' }

test('a stretch of a channel’s video becomes media of that length', async () => {
  const channel = 'socials/networks/twitch/videos'
  const { videos } = await client.ask(channelVideoPageSchema, 'GET', channel)
  const path = `socials/connections/twitch/videos/${videos[1]!.id}/imports`
  const range = { startMs: 2_000, endMs: 7_000 }
  const { mediaId } = await client.ask(socialImportStartSchema, 'POST', path, { range })
  let media = await client.ask(mediaRecordSchema, 'GET', `media/${mediaId}`)
  while (!media.playable) {
    await sleep(20)
    media = await client.ask(mediaRecordSchema, 'GET', `media/${mediaId}`)
  }
  expect(media).toMatchObject({ kind: 'SOCIAL_VIDEO', durationMs: 5_000 })
  expect(media.import).toMatchObject({ status: 'IMPORTED', percent: 100 })
})

test('links that no network knows, and channels that are not connected, are refused', async () => {
  const refusal = await client.outcome('POST', 'socials/imports', { url: 'file:///etc/passwd' })
  expect(refusal).toBe('422 UNSUPPORTED_URL')
  const videos = await client.outcome('GET', 'socials/networks/instagram/videos')
  expect(videos).toBe('404 SocialNetworkDisconnectedException')
})

test.each([
  ['https://clips.twitch.tv/SomeClip-a1', undefined, '200'],
  ['https://m.twitch.tv/alexlive/clip/SomeClip-a1', undefined, '200'],
  ['https://youtu.be/harbour0500', undefined, '422 NEEDS_ORIGINAL_FILE'],
  ['https://m.twitch.tv/videos/2400000012', undefined, '409 VOD_NOT_READY'],
  ['https://twitch.tv/videos/2400000009', undefined, '422 TOO_LONG'],
  ['https://twitch.tv/videos/2400000009', { startMs: 0, endMs: 5_400_000 }, '200'],
])('importing %s with the range %j answers %s', async (url, range, outcome) => {
  expect(await client.outcome('POST', 'socials/imports', { url, range })).toBe(outcome)
})

test('a channel’s videos come in pages until its connection turns invalid', async () => {
  const email = 'pages@example.com'
  const { ask, outcome } = await service.signIn(email)
  const channel = 'socials/networks/twitch/videos?type=archive'
  const first = await ask(channelVideoPageSchema, 'GET', channel)
  const second = await ask(
    channelVideoPageSchema,
    'GET',
    `${channel}&nextPageToken=${first.nextPageToken}`,
  )
  expect([first.videos.length, second.videos.length, second.nextPageToken]).toEqual([9, 1, null])
  await service.control('invalidate-connection', { email, network: 'twitch' })
  expect(await outcome('GET', channel)).toBe('409 SocialNetworkDisconnectedException')
})

test('an import is called by its title, and fails once when told to', async () => {
  await using own = await startTestService()
  const { ask, outcome } = await own.signIn()
  await own.control('fail-next-import', { code: 'VOD_RESTRICTED' })
  const url = 'https://www.twitch.tv/videos/2400000011'
  const { importId, mediaId } = await ask(socialImportStartSchema, 'POST', 'socials/imports', {
    url,
  })
  const imported = () => ask(mediaRecordSchema, 'GET', `media/${mediaId}`)
  const state = async () => (await imported()).import
  expect((await imported()).fileName).toBe('Late night editing stream.mp4')
  await expect.poll(state).toMatchObject({ status: 'FAILED', code: 'VOD_RESTRICTED' })
  expect(await outcome('POST', `socials/imports/${importId}/retry`)).toBe('200')
  await expect.poll(state).toMatchObject({ status: 'IMPORTED' })
})

test('a post fails without the account that it is for, and goes out once that one is back', async () => {
  const { projectId, render } = await renderOwnFilm(client)

  const post = async (scheduleAt?: string): Promise<string> => {
    const tiktokData = { title: 'Mine', privacyLevel: 'SELF_ONLY' }
    const request = { renderId: render.id, projectId, scheduleAt, tiktokData }
    const path = 'socials/publications'
    const answer = await client.ask(publishedPublicationsSchema, 'POST', path, request)
    return `socials/publications/${answer.publications[0]!.id}`
  }
  const settled = async (path: string): Promise<Publication> => {
    for (;;) {
      const { schedulePublications } = await client.ask(
        scheduledPublicationsSchema,
        'GET',
        'socials/publications',
      )
      const publication = schedulePublications.find(({ id }) => path.endsWith(id))!
      if (['SUCCEEDED', 'FAILED'].includes(publication.status)) return publication
      await sleep(20)
    }
  }

  const later = await post(new Date(Date.now() + 60_000).toISOString())
  const upcoming = await client.ask(scheduledPublicationsSchema, 'GET', 'socials/publications')
  const shown = upcoming.schedulePublications.find(({ id }) => later.endsWith(id))!
  // The picture is of the posted video, not of the project as it once was.
  expect(shown.thumbnailPreview).toContain(render.id)
  expect((await fetch(shown.thumbnailPreview!)).headers.get('content-type')).toBe('image/jpeg')
  expect(await client.outcome('DELETE', later)).toBe('204')
  const offered = async () => {
    const path = 'socials/publications/republishable?socialNetwork=tiktok'
    const { publications } = await client.ask(republishablePublicationsSchema, 'GET', path)
    return publications.map(({ id }) => `socials/publications/${id}`)
  }
  const [dueSoon] = (await offered()) as [string]
  await client.outcome('DELETE', 'socials/networks/oauth/tiktok')
  const scheduleAt = new Date(Date.now() + 100).toISOString()
  expect(await client.outcome('POST', `${dueSoon}/republish`, { scheduleAt })).toBe('204')
  expect((await settled(dueSoon)).status).toBe('FAILED')

  const user = client.userId
  await connect(service.address, { ...SAMPLE_CHANNEL, user, account: 'Another' })
  expect(await offered()).toEqual([])
  expect(await client.outcome('POST', `${dueSoon}/republish`, {})).toBe('204')
  expect((await settled(dueSoon)).status).toBe('FAILED')
  const told = { accountName: 'Sample channel', failedReason: 'SOCIAL_NETWORK_DISCONNECTED' }
  expect(await client.ask(publicationDetailSchema, 'GET', dueSoon)).toMatchObject(told)

  await connect(service.address, { ...SAMPLE_CHANNEL, user })
  expect(await offered()).toEqual([dueSoon])
  expect(await client.outcome('POST', `${dueSoon}/republish`, {})).toBe('204')
  expect((await settled(dueSoon)).status).toBe('SUCCEEDED')
  const refusal = await client.outcome('DELETE', dueSoon)
  expect(refusal).toBe('409 SchedulePublicationNotCancellableException')

  const calendar = 'socials/publications?from=2000-01-01T00:00:00Z'
  const listed = await client.ask(scheduledPublicationsSchema, 'GET', calendar)
  const ids = listed.schedulePublications.map(({ id }) => `socials/publications/${id}`)
  expect([ids.includes(dueSoon), ids.includes(later)]).toEqual([true, false])
})

test('a clip that is deleted while its video is being prepared is posted all the same', async () => {
  const user = await service.signIn('tidy@kavrix.test')
  // Renders are made one after the other, so the second one waits.
  await requestFilmOf(user, 'https://elsewhere.test/a.mp4')
  const { projectId, renderPath } = await requestFilmOf(user, await uploadTake(user))
  const { title } = await user.ask(projectSchema, 'GET', `projects/${projectId}`)
  expect(await user.outcome('DELETE', `projects/${projectId}`)).toBe('204')
  const { revision } = await renderedFilm(user, renderPath)
  // Files that it uses may have been sent until now.
  const order = { revision, fps: 60 }
  const { id } = await user.ask(projectRenderSchema, 'POST', `projects/${projectId}/renders`, order)
  const render = await renderedFilm(user, `projects/${projectId}/renders/${id}`)
  const [list, post] = ['socials/publications', { renderId: render.id, projectId, tiktokData: {} }]
  const { publications } = await user.ask(publishedPublicationsSchema, 'POST', list, post)
  const posted = `${list}/${publications[0]!.id}`
  expect(await user.ask(publicationDetailSchema, 'GET', posted)).toMatchObject({ title })
})

test('the networks’ rules refuse a post, and a daily limit names the next free slot', async () => {
  const user = await service.signIn('rules@kavrix.test')
  const { ask, outcome, userId } = user
  const { projectId, render } = await renderOwnFilm(user)
  const post = (part: object) =>
    outcome('POST', 'socials/publications', { renderId: render.id, projectId, ...part })

  const refusals = [
    ['import', 'instagramReelData', '409 PublishScopeMissingException'],
    ['', 'instagramStoryData', '409 InstagramStoryNotAllowedException'],
    ['business', 'instagramStoryData', '422 PublicationMediaNotSupportedException'],
  ] as const
  for (const [access, part, refusal] of refusals) {
    await connect(service.address, { user: userId, network: 'instagram', access })
    expect(await post({ [part]: {} })).toBe(refusal)
    const { socialNetworks } = await ask(userViewSchema, 'GET', 'users/me')
    expect(socialNetworks.at(-1)).toMatchObject({
      id: 'instagram',
      canPublish: access !== 'import',
    })
  }

  const postAt = (scheduleAt: string) => post({ scheduleAt, tiktokData: { title: 'Again' } })
  const pastNoon = '2099-05-01T12:00:20.000Z'
  for (let count = 0; count < 15; count++) await postAt(pastNoon)
  expect(await postAt(pastNoon)).toBe('409 TiktokDailyPostLimitReachedException')
  const limits = `socials/publications/limits?platform=TIKTOK&scheduleAt=2099-05-01T06:00:00Z`
  const { nextAvailableAt } = await ask(publicationLimitsSchema, 'GET', limits)
  expect(nextAvailableAt).toBe('2099-05-02T12:01:00.000Z')
  expect(await postAt(nextAvailableAt)).toBe('201')
})

test('a failed post does not go out again through a channel that may only import', async () => {
  const { ask, outcome, userId } = await service.signIn('import-only@kavrix.test')
  const failed = 'socials/publications/republishable?socialNetwork=tiktok'
  const { publications } = await ask(republishablePublicationsSchema, 'GET', failed)
  const again = `socials/publications/${publications[0]!.id}/republish`
  for (const [access, answer] of [
    ['import', '409 PublishScopeMissingException'],
    ['', '204'],
  ] as const) {
    await connect(service.address, { ...SAMPLE_CHANNEL, user: userId, access })
    expect(await outcome('POST', again, {})).toBe(answer)
  }
})

test.each([
  ['goes out after its next start', '', 'SUCCEEDED'],
  ['fails on a channel that may only import by then', 'import', 'FAILED'],
])('a post that the service was sending when it stopped %s', async (_name, access, outcome) => {
  const first = await startTestService()
  const { userId } = await first.signIn()
  await connect(first.address, { ...SAMPLE_CHANNEL, user: userId, access })
  await first.service.stop()
  const record = join(first.folder, 'record.json')
  const saved = await readFile(record, 'utf8')
  await writeFile(record, saved.replaceAll('"status":"SUCCEEDED"', '"status":"PUBLISHING"'))

  await using second = await startTestService(first.folder)
  const { ask } = await second.signIn()
  const statuses = async () => {
    const answer = await ask(scheduledPublicationsSchema, 'GET', 'socials/publications')
    return answer.schedulePublications.map(({ status }) => status).toSorted()
  }
  const expected = ['FAILED', 'PENDING', 'PENDING', 'SUCCEEDED', outcome].toSorted()
  await expect.poll(statuses).toEqual(expected)
})

test('a sample post whose video could not be made gets one when it is looked at again', async () => {
  await using own = await startTestService()
  const client = await own.signIn()
  const { ask } = client
  const { projects } = await ask(projectsPageSchema, 'GET', 'projects?limit=1')
  const path = 'socials/publications'
  const { schedulePublications } = await ask(scheduledPublicationsSchema, 'GET', path)
  const { id } = schedulePublications.find(({ title }) => title === projects[0]!.title)!
  const readVideo = async () =>
    (await ask(publicationDetailSchema, 'GET', `${path}/${id}`)).videoUrl

  const { render } = await renderFilmOf(client, 'https://elsewhere.test/a.mp4')
  expect(render.status).toBe('FAILED')
  expect(await readVideo()).toBeUndefined()
  // Renders are made one after the other, so the sample's has failed by then.
  await renderOwnFilm(client)
  await expect.poll(readVideo, { timeout: 170_000 }).toBeDefined()
})
