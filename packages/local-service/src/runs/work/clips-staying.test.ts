import { readFile } from 'node:fs/promises'

import { calledBy, inShapes, standingAfter, withStanding } from '@kavrix/service-records'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { planAsChosen } from '../../assistant/turns/chosen-plan.ts'
import { openBakersChat } from '../../testing/bakers-chat.ts'
import { type Areas, openOwnAreas } from '../../testing/own-areas.ts'
import { type Brief, clipsThat } from '../brief.ts'
import { headlineTextIn } from '../dressing/headline-writing.ts'

let areas: Areas
let close: () => Promise<void>
beforeAll(async () => {
  ;({ areas, close } = await openOwnAreas())
})
afterAll(() => close())

/** A conversation about a film in which somebody tells stories */
function aboutStories(userId: string) {
  const { say, carryOut, partsThere } = openBakersChat(areas, userId)
  const planFor = async (text: string) => {
    await say(text)
    return partsThere().findLast((part) => part.type === 'brief')!.brief
  }
  /** Makes what a message leads to, as it is chosen on its card; the clips that are there then, and those that were made. */
  const run = async (text: string, choose = (plan: Brief) => plan) => {
    const told = await planFor(text)
    const plan = planAsChosen(told, choose(told))
    await carryOut(plan)
    const { clips, projectIds } = partsThere().findLast((part) => part.type === 'projects')!
    return { plan, there: clips!, made: projectIds }
  }
  return { planFor, run }
}

test('an earlier version that a plan shows as staying is there after its run', async () => {
  const { planFor, run } = aboutStories('sam')
  await planFor('3 clips for our instagram, upright, funny ones')
  await run('not the piano and not the oven. the cat, the cake and the goose')
  const { made } = await run(
    'great. now put the cake and the goose together into one, and one more about the oven',
  )
  await run('the combined one wide, the goose first. and drop the oven one again')
  const last = await run(
    'hm, was better before. put the combined one back to how it was, and give me 2 more for the job ads page',
  )
  const staying = clipsThat(last.plan, 'kept')
  expect(staying).toContain(made[0])
  expect(last.there.toSorted()).toEqual([...staying, ...last.made].toSorted())
})

test('clips come in the shapes and under the titles that were chosen, and a new title alone costs nothing', async () => {
  const { run } = aboutStories('kim')
  const calledNow = (ids: string[]) =>
    ids.map((id) => {
      const { title, width, height } = areas.projects.find('kim', id)
      return `${title}: ${width > height ? 'wide' : 'upright'}`
    })
  const first = await run('the cat and the goose, upright', (plan) => {
    const [cat, goose] = plan.results!
    const versions = inShapes([calledBy(cat!, ' Muffin,\nthe ghost ')], ['9:16', '16:9'])
    return {
      ...plan,
      outputs: 3,
      results: [...versions, goose!],
      clips: versions.map(({ aspect }) => ({ becomes: 'new', aspect })),
    }
  })
  const [cat, wideCat, goose] = first.made
  expect(calledNow(first.there)).toEqual([
    'Muffin, the ghost: upright',
    'Muffin, the ghost: wide',
    expect.stringContaining(': upright'),
  ])

  const balance = areas.credits.balanceOf('kim')
  const renamed = await run('make the last one wide', (plan) => ({
    ...plan,
    clips: plan.clips!.map((clip) => ({ ...clip, aspect: undefined })),
    format: { aspect: '9:16' },
    results: plan.results!.map((each) => ({ ...calledBy(each, 'Rye'), aspect: '9:16' })),
  }))
  expect(renamed.there).toEqual([cat, wideCat, goose])
  expect(calledNow([goose!])).toEqual(['Rye: upright'])
  expect(areas.credits.balanceOf('kim')).toBe(balance)
})

test('a clip that is made by a name has that on its picture in every shape, and a finished one keeps its own', async () => {
  const { planFor, run } = aboutStories('lou')
  const headlineOf = async (projectId: string): Promise<string | undefined> => {
    const project = areas.projects.find('lou', projectId)
    const path = areas.projects.documentPathOf(project, project.headRevision)
    const text = await readFile(areas.storage.fileOf(areas.storage.get(path)!), 'utf8')
    return headlineTextIn(JSON.parse(text))
  }
  const [cat, goose] = (await run('the cat and the goose, call the cat one “Muffin”')).made
  expect(await headlineOf(cat!)).toBe('Muffin')
  const line = await headlineOf(goose!)
  await planFor('call the goose one “Rye”')
  const { made } = await run('make both of them wide, too')
  expect(await Promise.all(made.map(headlineOf))).toEqual(['Muffin', line])
})

test('a clip that comes back by a click stands where its card shows it, and so do all others', async () => {
  const { run } = aboutStories('ada')
  const [cat, , goose] = (await run('the cat, the cake and the goose')).made
  const [wide] = (await run('drop the cake, and make the cat one wide')).made
  const { there, made } = await run('one about the oven', (plan) => {
    const back = { projectId: cat!, becomes: 'kept', isBack: true } as const
    const clips = [back, ...plan.clips!]
    const standing = standingAfter({ ...plan, clips })
    return withStanding({ ...plan, clips }, [standing.at(-1)!, ...standing.slice(0, -1)])
  })
  expect(there).toEqual([...made, cat, wide, goose])
  const { plan } = await run('make the second one square')
  expect(clipsThat(plan, 'changed')).toEqual([cat])
})

test('clips are taken out by hand once their film is deleted, too', async () => {
  const { run } = aboutStories('tess')
  const { there } = await run('3 clips')
  for (const film of areas.media.allOf('tess')) await areas.media.remove(film)
  const [first, ...others] = there
  const last = await run('let me choose myself', (plan) => ({
    ...plan,
    clips: plan.clips!.map((clip) =>
      clip.projectId === first ? { ...clip, becomes: 'replaced', isOut: true } : clip,
    ),
  }))
  expect(last.there).toEqual(others)
})
