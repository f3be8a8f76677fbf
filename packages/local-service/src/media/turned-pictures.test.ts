import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { turnedPhotoFixture, videoFixture } from '@kavrix/desktop-media/testing'
import { mediaRecordSchema } from '@kavrix/service-records'
import { expect, test, vi } from 'vitest'

import { beginUpload } from '../testing/test-media.ts'
import { startTestService } from '../testing/test-service.ts'

const UPRIGHT = { width: 180, height: 320 }

test('upright photos and films of a phone are stored with their own shape, also those of older versions', async () => {
  const first = await startTestService()
  const client = await first.signIn()
  const files = {
    'photo.jpg': await turnedPhotoFixture(),
    'film.mp4': await videoFixture({ rotation: 90 }),
  }
  const ids: string[] = []
  for (const [name, path] of Object.entries(files)) {
    const media = await (await beginUpload(client, await readFile(path), name)).finish()
    expect(media).toMatchObject(UPRIGHT)
    ids.push(media.mediaId)
  }
  await first.service.stop()

  const record = join(first.folder, 'record.json')
  const saved = (await readFile(record, 'utf8'))
    .replaceAll('"width":180,"height":320', '"width":320,"height":180')
    .replace('"corrections"', '"older"')
  await writeFile(record, saved)
  await using second = await startTestService(first.folder)
  const later = await second.signIn()
  for (const id of ids) {
    await vi.waitFor(async () =>
      expect(await later.ask(mediaRecordSchema, 'GET', `media/${id}`)).toMatchObject(UPRIGHT),
    )
  }
})
