import { setTimeout as sleep } from 'node:timers/promises'

import { type EditorDocument, secondsToTicks, type VideoClip } from '@kavrix/editor-document'
import {
  type AgentBrief,
  type AgentRun,
  agentRunSchema,
  type CollectionAnswer,
  collectionSchema,
  conversationAnswerSchema,
  folderSchema,
  newRevisionSchema,
  projectSchema,
  projectsPageSchema,
  startedRunSchema,
} from '@kavrix/service-records'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { beginUpload, silentVideo } from '../../testing/test-media.ts'
import { startTestService, type TestClient, type TestService } from '../../testing/test-service.ts'

let service: TestService
let client: TestClient

beforeAll(async () => {
  service = await startTestService()
  client = await service.signIn()
})
afterAll(() => service[Symbol.asyncDispose]())

const uploaded = async (seconds: number, fileName: string): Promise<string> => {
  const { finish } = await beginUpload(client, await silentVideo(seconds), fileName)
  return (await finish()).mediaId
}

async function openConversation() {
  const opened = await client.ask(conversationAnswerSchema, 'POST', 'assistant/conversations')
  const path = `assistant/conversations/${opened.conversationId}`
  const say = async (text: string, mediaIds: string[] = []): Promise<void> => {
    const parts = [
      ...(mediaIds.length > 0 ? [{ type: 'media', mediaIds }] : []),
      { type: 'text', text },
    ]
    const message = { clientMessageId: text, parts, reply: true, locale: 'en' }
    await client.outcome('POST', `${path}/messages`, message)
  }
  /** Starts the plan of the latest answer, as it was changed on its card. */
  const startPlan = async (changes?: Partial<AgentBrief>): Promise<string> => {
    const { messages } = await client.ask(conversationAnswerSchema, 'GET', path)
    const { messageId, parts } = messages!.at(-1)!
    const proposed = parts.find((part) => part.type === 'brief')?.brief
    const started = await client.ask(
      startedRunSchema,
      'POST',
      `${path}/messages/${messageId}/start`,
      changes && { brief: { ...proposed, ...changes } },
    )
    return `agentruns/${started.runId}`
  }
  const start = async (...order: Parameters<typeof say>): Promise<string> => {
    await say(...order)
    return startPlan()
  }
  return {
    say,
    start,
    startPlan,
    run: async (...order: Parameters<typeof start>): Promise<AgentRun> =>
      ended(await start(...order)),
    numbers: async () => {
      const { projects } = await client.ask(conversationAnswerSchema, 'GET', path)
      return Object.fromEntries(Object.entries(projects!).map(([id, { number }]) => [id, number]))
    },
    collections: async () => {
      const { collections } = await client.ask(conversationAnswerSchema, 'GET', path)
      return Promise.all(
        collections!.map(({ collectionId }) =>
          client.ask(collectionSchema, 'GET', `collections/${collectionId}`),
        ),
      )
    },
  }
}

async function ended(path: string): Promise<AgentRun> {
  for (;;) {
    const run = await client.ask(agentRunSchema, 'GET', path)
    if (run.finishedAt !== null) return run
    await sleep(20)
  }
}

async function collectionWhen(
  path: string,
  isReached: (collection: CollectionAnswer) => boolean,
): Promise<CollectionAnswer> {
  for (;;) {
    const collection = await client.ask(collectionSchema, 'GET', path)
    if (isReached(collection)) return collection
    await sleep(20)
  }
}

test('the clips of a conversation are one set, and those in whose place others came follow at its end', async () => {
  const mediaId = await uploaded(20, 'dogs.mp4')
  const conversation = await openConversation()
  const made = await conversation.run('1 clip of 3 seconds', [mediaId])
  const [{ collectionId }] = (await conversation.collections()) as [CollectionAnswer]
  const setNow = async () => {
    const path = `projects?limit=100&collectionId=${collectionId}`
    const { projects } = await client.ask(projectsPageSchema, 'GET', path)
    const current = projects.flatMap(({ number, projectId }) =>
      number ? { number, projectId } : [],
    )
    const inOrder = current.toSorted((one, other) => one.number - other.number)
    return { all: projects.length, current: inOrder.map(({ projectId }) => projectId) }
  }
  // What is there is not made a second time.
  const further = await conversation.run('Make it 2 clips')
  const upright = [...made.projectIds, ...further.projectIds]
  expect(await setNow()).toEqual({ all: 2, current: upright })

  await conversation.run(`About «dogs» (project ${upright[0]}, version 1):\nCall it "Puppies"`)
  expect(await setNow()).toEqual({ all: 2, current: upright })

  const wide = await conversation.run('Make them all wide')
  expect(await setNow()).toEqual({ all: 4, current: wide.projectIds })
  expect(await conversation.collections()).toMatchObject([
    { collectionId, title: 'dogs', status: 'COMPLETE', projectCount: 4, expectedOutputs: 4 },
  ])
  await conversation.say('The first ones were better')
  expect(await setNow()).toEqual({ all: 4, current: upright })
  await conversation.say('Drop the first one')
  expect(await setNow()).toEqual({ all: 4, current: upright.slice(1) })
})

test('a teaser is one of the clips, whichever came first, and none of them goes for another', async () => {
  const mediaId = await uploaded(60, 'goats.mp4')
  const conversation = await openConversation()
  const first = await conversation.run('A teaser of 5 seconds', [mediaId])
  const clips = await conversation.run('Now 2 clips of 3 seconds')
  const last = await conversation.run('Now another teaser, of 8 seconds')
  const [{ collectionId }] = (await conversation.collections()) as [CollectionAnswer]
  const shown = `projects?limit=100&collectionId=${collectionId}`
  const { projects } = await client.ask(projectsPageSchema, 'GET', shown)
  const numbered = Object.fromEntries(projects.map((each) => [each.projectId, each.number]))
  const made = [first, clips, last].flatMap(({ projectIds }) => projectIds)
  expect(made.map((id) => numbered[id])).toEqual([1, 2, 3, 4])
})

test('a plan of which only a deletion is left takes that clip out, and makes nothing', async () => {
  const mediaId = await uploaded(20, 'birds.mp4')
  const conversation = await openConversation()
  const { projectIds } = await conversation.run('2 clips of 3 seconds', [mediaId])
  const [first, last] = projectIds as [string, string]
  await conversation.say('Make the first one square')
  const left: Partial<AgentBrief> = {
    outputs: 0,
    clips: [
      { projectId: first, becomes: 'kept' },
      { projectId: last, becomes: 'replaced' },
    ],
  }
  const run = await ended(await conversation.startPlan(left))
  expect([run.status, run.projectIds]).toEqual(['SUCCEEDED', []])
  const [{ collectionId }] = (await conversation.collections()) as [CollectionAnswer]
  const shown = `projects?limit=100&collectionId=${collectionId}`
  const { projects } = await client.ask(projectsPageSchema, 'GET', shown)
  expect(projects.flatMap(({ number, projectId }) => (number ? projectId : []))).toEqual([first])

  await conversation.say('Make it square')
  const empty = { outputs: 0, clips: [{ projectId: first, becomes: 'kept' as const }] }
  await expect(conversation.startPlan(empty)).rejects.toThrow('InvalidAgentBriefException')
})

test('a clip that went comes back beside what is made of it, where its old version is to stay', async () => {
  const mediaId = await uploaded(20, 'bees.mp4')
  const conversation = await openConversation()
  const { projectIds } = await conversation.run('2 clips of 3 seconds', [mediaId])
  const [first, last] = projectIds as [string, string]
  await conversation.say('Drop the first one')
  await conversation.say('Make it square')
  const square = { becomes: 'changed', aspect: '1:1', isAsLong: true } as const
  const run = await ended(
    await conversation.startPlan({
      outputs: 1,
      clips: [
        { projectId: first, ...square, isBeside: true },
        { projectId: last, becomes: 'kept' },
      ],
    }),
  )
  const [{ collectionId }] = (await conversation.collections()) as [CollectionAnswer]
  const shown = `projects?limit=100&collectionId=${collectionId}`
  const { projects } = await client.ask(projectsPageSchema, 'GET', shown)
  const numbered = Object.fromEntries(projects.map((each) => [each.projectId, each.number]))
  expect([first, last, ...run.projectIds].map((id) => numbered[id])).toEqual([1, 2, 3])
})

test('a collection keeps its name, its folder and its state while others are made, and if none are', async () => {
  const mediaId = await uploaded(61, 'cats.mp4')
  const conversation = await openConversation()
  await conversation.run('2 clips of 3 seconds', [mediaId])
  const [{ collectionId }] = (await conversation.collections()) as [CollectionAnswer]
  const path = `collections/${collectionId}`
  const { folderId } = await client.ask(folderSchema, 'POST', 'folders', { name: 'Pets' })
  await client.outcome('PATCH', path, { folderId, title: 'My cats' })
  const kept = { title: 'My cats', folderId, status: 'COMPLETE', deliveredOutputs: 2 }

  await service.control('fail-next-output')
  expect((await conversation.run('One more')).status).toBe('FAILED')
  const failed = await client.ask(collectionSchema, 'GET', path)
  expect(failed).toMatchObject({ ...kept, expectedOutputs: 2, activeRunId: null })

  const run = await conversation.start('20 more clips')
  const whileMaking = await collectionWhen(path, ({ activeRunId }) => activeRunId !== null)
  expect(whileMaking).toMatchObject({ title: 'My cats', folderId, status: 'COMPLETE' })
  expect(await client.outcome('DELETE', path)).toBe('409 CollectionInProgressException')
  await client.outcome('POST', `${run}/cancel`)
  const { status } = await collectionWhen(path, ({ activeRunId }) => activeRunId === null)
  expect(['COMPLETE', 'PARTIAL']).toContain(status)

  expect(await client.outcome('DELETE', path)).toBe('204')
  await conversation.run('3 other clips')
  expect(await conversation.collections()).toMatchObject([{ title: 'cats', folderId: null }])
})

test('another film in the same conversation has a collection of its own, and the clips of both are counted together there', async () => {
  const [sea, hills] = [await uploaded(22, 'sea.mp4'), await uploaded(23, 'hills.mp4')]
  const conversation = await openConversation()
  const runs = [
    await conversation.run('1 clip of 3 seconds', [sea]),
    await conversation.run('Make 2 clips of this video', [hills]),
    await conversation.run('One more'),
  ]
  const numbers = await conversation.numbers()
  const made = runs.flatMap(({ projectIds }) => projectIds)
  expect(made.map((id) => numbers[id])).toEqual([1, 2, 3, 4])
  expect(await conversation.collections()).toMatchObject([
    { title: 'sea', deliveredOutputs: 1 },
    { title: 'hills', deliveredOutputs: 3 },
  ])
  // Whatever is made of both at once lies beside the clips of its film.
  await conversation.run('Make them all square')
  expect(await conversation.collections()).toMatchObject([
    { title: 'sea', deliveredOutputs: 2, expectedOutputs: 2 },
    { title: 'hills', deliveredOutputs: 6, expectedOutputs: 6 },
  ])
  // One that shows both takes no others with it.
  await conversation.run('Put the first two clips together into one')
  await conversation.run('Make clip 2 wide')
  expect(await conversation.collections()).toMatchObject([
    { title: 'sea', deliveredOutputs: 3 },
    { title: 'hills', deliveredOutputs: 7 },
  ])
})

test('a run over two films leaves no empty collection behind where its clip lies beside earlier ones', async () => {
  const [sea, hills] = [await uploaded(22, 'sea.mp4'), await uploaded(23, 'hills.mp4')]
  const conversation = await openConversation()
  await conversation.run('1 clip of 3 seconds', [sea])
  await conversation.say('Make it square')
  const run = await ended(await conversation.startPlan({ media: [sea, hills] }))
  expect(run.status).toBe('SUCCEEDED')
  expect(await conversation.collections()).toMatchObject([{ deliveredOutputs: 2 }])
})

const documentIn = async (projectId: string | undefined) => {
  const project = await client.ask(projectSchema, 'GET', `projects/${projectId}`)
  const document = (await (await fetch(project.document.url)).json()) as EditorDocument
  return { project, document, shots: document.project.timeline.layers[0]!.clips as VideoClip[] }
}

async function changeByHand(projectId: string, change: (shots: VideoClip[]) => void) {
  const path = `projects/${projectId}/revisions`
  const { project, document, shots } = await documentIn(projectId)
  change(shots)
  const base = { baseRevision: project.headRevision }
  const { revision, upload } = await client.ask(newRevisionSchema, 'POST', path, base)
  const { url, method, headers } = upload
  await fetch(url, { method, headers, body: JSON.stringify(document) })
  await client.outcome('POST', `${path}/${revision}/commit`, { kind: 'CHECKPOINT' })
}

test('what somebody has changed in a clip by hand stays so in every one that is made of it', async () => {
  const mediaId = await uploaded(20, 'cats.mp4')
  const conversation = await openConversation()
  const [made] = (await conversation.run('1 clip of 8 seconds', [mediaId])).projectIds
  const path = `projects/${made}`
  await changeByHand(made!, (shots) => {
    shots.splice(1)
    Object.assign(shots[0]!, { durationTicks: secondsToTicks(3), opacity: 0.5 })
  })
  await client.outcome('PATCH', path, { title: 'Mine' })
  await conversation.run(`About «Mine» (project ${made}, version 2):\nCall it "Kittens"`)

  // There is a square one already, but it lacks what was changed in the wide one.
  for (const [wish, width, opacity] of [
    ['Make it square', 1_080, 0.5],
    ['Make it wide', 1_920, 0.7],
    ['Now make it square', 1_080, 0.7],
  ] as const) {
    const [id] = (await conversation.run(wish)).projectIds
    const { project, shots } = await documentIn(id)
    expect(project).toMatchObject({ title: 'Mine', width, height: 1_080, durationMs: 3_000 })
    expect(shots.map((shot) => shot.opacity)).toEqual([opacity])
    await changeByHand(id!, ([shot]) => Object.assign(shot!, { opacity: 0.7 }))
  }
})

test('a clip that is put together plays others as they are, in the order that is told, also once it was cut', async () => {
  const films = [await uploaded(24, 'boats.mp4'), await uploaded(25, 'trains.mp4')]
  const conversation = await openConversation()
  const made = await conversation.run('2 clips of 3 seconds', films)
  const playedIn = async (projectId?: string): Promise<string[]> =>
    (await documentIn(projectId)).shots.map(
      ({ video, contentInTicks, durationTicks }) =>
        `${video.assetId} ${contentInTicks} ${durationTicks}`,
    )
  const [first, second] = await Promise.all(made.projectIds.map(playedIn))
  const together = await conversation.run('Put them into one video, the second one first')
  expect(await playedIn(together.projectIds[0])).toEqual([...second!, ...first!])

  await changeByHand(together.projectIds[0]!, (shots) => shots.splice(0, second!.length - 1))
  const next = await conversation.run('Make it square')
  expect(await playedIn(next.projectIds[0])).toEqual([...second!.slice(-1), ...first!])
})
