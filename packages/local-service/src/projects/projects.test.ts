import {
  draftAnswerSchema,
  newRevisionSchema,
  type Project,
  projectDraftSchema,
  projectRevisionsSchema,
  projectSchema,
  projectsPageSchema,
  type UploadTarget,
} from '@kavrix/service-records'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'

import { startTestService, type TestClient, type TestService } from '../testing/test-service.ts'

type Document = { format: string; project: { display: { width: number } } }

let service: TestService
let client: TestClient
let project: Project
let path: string
let document: Document

beforeAll(async () => {
  service = await startTestService()
  client = await service.signIn()
})
afterAll(() => service[Symbol.asyncDispose]())

beforeEach(async () => {
  const { projects } = await client.ask(projectsPageSchema, 'GET', 'projects?limit=1')
  project = projects[0]!
  path = `projects/${project.projectId}`
  document = await read(project.document.url)
})

const read = async (url: string) => (await (await fetch(url)).json()) as Document

const upload = ({ url, method, headers }: UploadTarget, body: unknown) =>
  fetch(url, { method, headers, body: JSON.stringify(body) })

const withWidth = (width: number): Document => ({
  ...document,
  project: { ...document.project, display: { ...document.project.display, width } },
})

test('of two saves from one base the first to commit becomes the head', async () => {
  const base = { baseRevision: project.headRevision }
  const reserve = () => client.ask(newRevisionSchema, 'POST', `${path}/revisions`, base)
  const [first, rival] = [await reserve(), await reserve()]
  await upload(first.upload, withWidth(720))
  await upload(rival.upload, withWidth(360))
  const commit = ({ revision }: { revision: number }) =>
    client.outcome('POST', `${path}/revisions/${revision}/commit`, { kind: 'CHECKPOINT' })

  const outcomes = await Promise.all([commit(first), commit(rival)])
  expect(outcomes.toSorted()).toEqual(['200', '409 ProjectHeadMovedException'])
  const winner = outcomes[0] === '200' ? first : rival
  // Its answer may have been lost on the way: the same commit comes again.
  expect(await commit(winner)).toBe('200')
  const saved = await client.ask(projectSchema, 'GET', path)
  expect(saved.headRevision).toBe(winner.revision)
  expect(saved.width).toBe(winner === first ? 720 : 360)
  const stale = await client.outcome('POST', `${path}/revisions`, base)
  expect(stale).toBe('409 ProjectHeadMovedException')

  const restore = { baseRevision: saved.headRevision }
  const restored = await client.ask(projectSchema, 'POST', `${path}/revisions/1/restore`, restore)
  expect(restored.width).toBe(1080)
  const history = await client.ask(projectRevisionsSchema, 'GET', `${path}/revisions`)
  expect(history.revisions.map(({ author }) => author)).toEqual(['AGENT', 'USER', 'USER'])
})

test('a draft outlives its promotion and goes on from the new revision', async () => {
  const { headRevision } = project
  const open = (baseRevision: number, sessionId?: string) =>
    client.ask(draftAnswerSchema, 'POST', `${path}/drafts`, { baseRevision, sessionId })
  const draft = await open(headRevision)
  const session = `${path}/drafts/${draft.sessionId}`
  const listed = async () => (await client.ask(projectSchema, 'GET', path)).drafts
  expect(await listed()).toEqual([])
  await upload(draft.upload, withWidth(540))
  expect(await listed()).toMatchObject([{ sessionId: draft.sessionId }])
  const kept = await client.ask(projectDraftSchema, 'GET', session)
  expect(await read(kept.document.url)).toEqual(withWidth(540))

  const promotion = { baseRevision: headRevision, kind: 'SAVE' }
  const promoted = await client.ask(projectSchema, 'POST', `${session}/promote`, promotion)
  expect(promoted.width).toBe(540)
  const again = await client.outcome('POST', `${session}/promote`, promotion)
  expect(again).toBe('409 ProjectHeadMovedException')

  const reopened = await open(promoted.headRevision, draft.sessionId)
  expect(reopened.sessionId).toBe(draft.sessionId)
  expect(await client.outcome('DELETE', session)).toBe('204')
  const forgotten = { baseRevision: promoted.headRevision, sessionId: draft.sessionId }
  const refusal = await client.outcome('POST', `${path}/drafts`, forgotten)
  expect(refusal).toBe('404 ProjectDraftNotFoundException')
})

test('what is no editor document never becomes a revision', async () => {
  const base = { baseRevision: project.headRevision }
  const reserved = await client.ask(newRevisionSchema, 'POST', `${path}/revisions`, base)
  const commit = () => client.outcome('POST', `${path}/revisions/${reserved.revision}/commit`)
  expect(await commit()).toBe('422 InvalidProjectDocumentException')
  // Reading it would take the service's whole memory.
  const tooLong = await upload(reserved.upload, 'x'.repeat(34_000_000))
  expect(tooLong.status).toBe(413)
  expect(await commit()).toBe('422 InvalidProjectDocumentException')
  await upload(reserved.upload, { format: 'other' })
  expect(await commit()).toBe('422 InvalidProjectDocumentException')
  const { headRevision } = await client.ask(projectSchema, 'GET', path)
  expect(headRevision).toBe(project.headRevision)
})
