import { mediaHandoffSchema, mediaLibraryPageSchema } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import { testVideo } from '../testing/test-media.ts'
import { startTestService } from '../testing/test-service.ts'

test('a phone sends media under an open hand-off, and under no other', async () => {
  await using service = await startTestService()
  const client = await service.signIn()
  const { code, handoffId } = await client.ask(mediaHandoffSchema, 'POST', 'media/handoffs')
  const link = `${service.address}/es/m/upload?handoffId=${handoffId}&projectId=mine&code=`
  const video = new Uint8Array(await testVideo(1, 'libx264', 'mp4'))
  const send = async (key: string, type = 'video/mp4', body: string | typeof video = video) => {
    const options = { method: 'POST', headers: { 'content-type': type }, body }
    return (await fetch(`${link}${key}&fileName=walk.mp4`, options)).status
  }
  const pageText = async () => (await fetch(link + code)).text()

  expect(await pageText()).toContain('type="file"')
  expect(await send('WRONG')).toBe(410)
  expect(await send(code, 'text/html')).toBe(415)
  expect(await send(code, 'image/png', 'no picture')).toBe(415)
  expect(await send(code)).toBe(204)
  await client.outcome('DELETE', `media/handoffs/${handoffId}`)
  expect(await send(code)).toBe(410)
  expect(await pageText()).toContain('<p>Este enlace ha caducado')

  const { media } = await client.ask(mediaLibraryPageSchema, 'GET', 'media?projectId=mine')
  expect(media).toMatchObject([{ name: 'walk.mp4', handoffId, playable: true }])
})
