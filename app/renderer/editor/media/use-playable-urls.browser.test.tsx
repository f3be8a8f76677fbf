/*
 * Mounts a small component around the hook and checks both the URLs it renders and how often it
 * asks the session.
 */
import type { MediaReference } from '@kavrix/editor-document'
import { expect, test } from 'vitest'

import { mount } from '../../testing/mount.tsx'
import type { NativeEditorSession } from '../session/index.ts'
import { usePlayableUrls } from './use-playable-urls.ts'

/**
 * Holds just the fields that the hook reads, hence the cast.
 */
const local = (id: string) => ({ id, kind: 'image', source: { type: 'local' } }) as MediaReference

test('local files get a URL, and only a changed list is asked for again', async () => {
  const asked: string[] = []
  const session = {
    async playableUrlsOf(references: readonly MediaReference[]) {
      // One entry per call, with the ids joined: a call for a and b is recorded as 'a,b'.
      asked.push(references.map(({ id }) => id).join())
      return new Map(references.map(({ id }) => [id, `/files/${id}`]))
    },
  } as NativeEditorSession
  function Urls({ ids }: { ids: string[] }) {
    const references = ids.map(local)
    return references.map(usePlayableUrls(session, references)).join(' ')
  }
  const { container, update } = mount(<Urls ids={['a']} />)
  await expect.poll(() => container.textContent).toBe('/files/a')
  // The array is a new one but its ids are the same, so this update must cause no call.
  update(<Urls ids={['a']} />)
  update(<Urls ids={['a', 'b']} />)
  await expect.poll(() => container.textContent).toBe('/files/a /files/b')
  expect(asked).toEqual(['a', 'a,b'])
})
