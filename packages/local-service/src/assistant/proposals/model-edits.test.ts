import { projectsPageSchema } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import { openTestChat } from '../../testing/test-chat.ts'
import { startTestService } from '../../testing/test-service.ts'

test('an edit follows the one that somebody names, and a change of it what it was, unless another style is wanted', async () => {
  await using service = await startTestService()
  const client = await service.signIn()
  const { projects } = await client.ask(projectsPageSchema, 'GET', 'projects?type=VIDEO_EDIT')
  const titleOf = (id = '') => projects.find(({ projectId }) => projectId === id)?.title
  const planAfter = async (...texts: string[]) => {
    const chat = await openTestChat(client)
    for (const text of texts) await chat.say(text)
    return { ...chat, brief: (await chat.latest('brief')).brief }
  }
  const wordings = [
    ['Edit my whole video, professional, like the studio tour one', /^Studio tour/],
    ['A professional edit of all of it, in the style of “Soup in twenty minutes”', /^Soup/],
    ['Edit the whole video, professional, same look as my last edit', /^Episode 12/],
    ['Edit my whole video like a pro, professional', undefined],
    ["I'd like my last video edited, all of it, professional", undefined],
    ['Edit the whole video, professional, the studio tour was too long', undefined],
  ] as const
  for (const [text, title = /^undefined$/] of wordings) {
    const { brief } = await planAfter(text, 'You pick the style')
    expect([text, String(titleOf(brief.refs?.priorProject?.projectId))]).toEqual([
      text,
      expect.stringMatching(title),
    ])
  }

  const { say, run, latest } = await planAfter('Edit it all, professional', 'Use the bold style')
  const [projectId] = (await run()).projectIds
  await say('Make it square')
  expect((await latest('brief')).brief.refs?.priorProject).toEqual({ projectId, revision: 1 })
  await say('And in the elegant style')
  expect((await latest('brief')).brief.refs?.priorProject).toBeUndefined()
})
