import { expect, test } from 'vitest'

import { createDomain } from '../../foundation/api/index.ts'
import {
  type ScriptedAnswer,
  startScriptedService,
} from '../../foundation/api/testing/scripted-service.ts'
import { loadEditor } from './editor-loader.ts'

const SESSION = 't=session; access_token=access; refresh_token=refresh'
const USER = { userId: 'u1', email: 'a@b.example', socialNetworks: [] }
const PROJECT = { projectId: 'p1', title: 'June' }

type Answers = { project?: ScriptedAnswer | undefined; collection?: ScriptedAnswer }

/** Opens the project's page over a service that answers for it; undefined cuts the connection. */
async function load(answers: Answers, cookieHeader = SESSION) {
  const byPath = new Map<string, ScriptedAnswer | undefined>([
    ['users/me', { body: USER }],
    ['projects/p1', 'project' in answers ? answers.project : { body: PROJECT }],
    ['collections/c1', answers.collection],
  ])
  await using service = await startScriptedService(({ path }) => byPath.get(path))
  const domain = createDomain({ config: service.config, cookieHeader })
  const request = new Request('http://kavrix.localhost/editor/p1?collectionId=c1')
  return await loadEditor({ params: { id: 'p1' }, request }, domain)
}

test('opens the project with the collection it belongs to', async () => {
  const collection = { body: { collectionId: 'c1', title: 'Best of June' } }
  expect(await load({ collection })).toMatchObject({
    reportUser: { id: 'u1', email: 'a@b.example' },
    project: { id: 'p1' },
    collectionId: 'c1',
    projectName: 'Best of June',
  })
})

test('opens without a collection that cannot be read', async () => {
  expect(await load({ collection: { status: 500 } })).toMatchObject({ projectName: null })
})

test('a project is missing only when the service says so', async () => {
  const missing = load({ project: { status: 404 } })
  await expect(missing).rejects.toMatchObject({ init: { status: 404 } })
  await expect(load({ project: undefined })).rejects.toMatchObject({ code: 'network' })
})

test('nobody signed in goes to the sign-in screen', async () => {
  const redirection = await load({}, '').catch((thrown: Response) => thrown)
  expect((redirection as Response).headers.get('location')).toBe('/sign-in')
})

test('so does somebody whose session the service has ended, on a page that starts anew', async () => {
  await using service = await startScriptedService(() => ({ status: 401 }))
  const domain = createDomain({ config: service.config, cookieHeader: SESSION })
  const request = new Request('http://kavrix.localhost/editor/p1')
  const thrown = await loadEditor({ params: { id: 'p1' }, request }, domain).catch(
    (e: Response) => e,
  )
  expect((thrown as Response).headers.get('location')).toBe('/sign-in')
  expect((thrown as Response).headers.get('x-remix-reload-document')).toBe('true')
})
