import { expect, test } from 'vitest'

import { ApiError, type Domain } from '../../foundation/api/index.ts'
import { loadEditor } from './editor-loader.ts'

type Answers = { project?: () => unknown; collection?: () => unknown; isSignedIn?: boolean }

function load({ project = () => ({ id: 'p1' }), collection, isSignedIn = true }: Answers) {
  const domain = {
    getSessionContext: () => ({ fetchMe: () => (isSignedIn ? {} : null) }),
    getUserContext: () => ({ fetchMe: async () => ({ id: 'u1', email: 'a@b.example', t: 'x' }) }),
    getProjectContext: () => ({ getProjectById: async () => project() }),
    getCollectionContext: () => ({ getCollectionById: async () => collection?.() }),
  } as unknown as Domain
  const request = new Request('http://kavrix.localhost/editor/p1?collectionId=c1')
  return loadEditor({ params: { id: 'p1' }, request }, domain)
}

function fail(status: number) {
  return () => {
    throw new ApiError({ status, code: 'any' })
  }
}

test('opens the project with the collection it belongs to', async () => {
  expect(await load({ collection: () => ({ name: 'Best of June' }) })).toMatchObject({
    reportUser: { id: 'u1', email: 'a@b.example' },
    project: { id: 'p1' },
    collectionId: 'c1',
    projectName: 'Best of June',
  })
})

test('opens without a collection that cannot be read', async () => {
  expect(await load({ collection: fail(500) })).toMatchObject({ projectName: null })
})

test('a project is missing only when the service says so', async () => {
  await expect(load({ project: fail(404) })).rejects.toMatchObject({ init: { status: 404 } })
  await expect(load({ project: fail(0) })).rejects.toBeInstanceOf(ApiError)
})

test('nobody signed in goes to the sign-in screen', async () => {
  const redirection = await load({ isSignedIn: false }).catch((thrown: Response) => thrown)
  expect((redirection as Response).headers.get('location')).toBe('/sign-in')
})
