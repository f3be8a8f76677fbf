import { readEditorDocument } from '@kavrix/editor-document'
import { projectSchema } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import { openTestChat } from '../../testing/test-chat.ts'
import { beginUpload, movingPicture } from '../../testing/test-media.ts'
import { startTestService } from '../../testing/test-service.ts'

test('clips of two customers each keep their brand, and new ones take what is saved', async () => {
  await using service = await startTestService()
  const client = await service.signIn()
  const chat = await openTestChat(client)
  const { mediaId: logo } = await (
    await beginUpload(client, await movingPicture(), 'wave.gif')
  ).finish()
  /** Carries out the latest plan, and answers the logos and colours of its results. */
  const brandsAfterRun = async (saved?: { colors: string[]; logo?: string }) => {
    const { messageId, brief } = await chat.latest('brief')
    // The page leaves a brand alone that is whole.
    const isWhole = brief.style?.logo !== undefined
    const style = isWhole || !saved ? brief.style : { summary: undefined, ...saved }
    const { projectIds } = await chat.run(messageId, { ...brief, style })
    const brands = projectIds.map(async (id) => {
      const { document } = await client.ask(projectSchema, 'GET', `projects/${id}`)
      const { project } = readEditorDocument(await (await fetch(document.url)).json())
      const hasLogo = project.timeline.layers.some((layer) => layer.id === 'logo')
      return [hasLogo, project.captions?.activeWord?.fill]
    })
    return Promise.all(brands)
  }
  const [red, blue] = [{ colors: ['#D01010'], logo }, { colors: ['#1030D0'] }]
  const [koala, tapir] = [
    [true, '#D01010'],
    [false, '#1030D0'],
  ]

  await chat.say('1 clip')
  expect(await brandsAfterRun(red)).toEqual([koala])
  await chat.addFilm()
  await chat.say('1 clip')
  expect(await brandsAfterRun(blue)).toEqual([tapir])
  await chat.say('Make them all square')
  expect(await brandsAfterRun(blue)).toEqual([koala, tapir])
  await chat.say('Make the first clip wide')
  expect(await brandsAfterRun(blue)).toEqual([koala])
  await chat.say('The second one upright, with captions in #118811')
  expect(await brandsAfterRun(red)).toEqual([[false, '#118811']])
  await chat.say('1 more clip')
  expect(await brandsAfterRun(red)).toEqual([koala])
})
