/*
 * Damages a complete project at random places and imports it both ways, to show that an import
 * ends in a valid project or in a justified failure. `placesIn` lists every member as a target,
 * `damage` changes the chosen ones, and the seed decides all picks, so a failure can be repeated
 * from the seed in its message.
 */
import { parseComposition } from '@kavrix/editor-document'
import { expect, test } from 'vitest'

import { importIssueSeverity } from '../issues/index.ts'
import { type Pick, pickerOf } from '../testing/seeded-picks.ts'
import { mixedProject } from './fixtures/mixed-project.ts'
import { importStoredProject, importStoredProjectSync } from './index.ts'

const SEEDS = 400
/**
 * Every plain object answers to these names through its prototype, so a careless table lookup
 * finds something under them.
 */
const INHERITED_NAMES = ['__proto__', 'constructor', 'toString']
const OTHER_TYPES: unknown[] = [
  null,
  true,
  '',
  'text',
  7,
  [],
  [[]],
  {},
  { toString: 1, valueOf: 1 },
]
const ODD_NUMBERS = [0, -1, 0.5, 1e-9, 1e6, 1e15, 1e308, -1e308]

type Place = { owner: Record<string, unknown>; name: string; path: string }

function placesIn(value: unknown, parent: string): Place[] {
  if (typeof value !== 'object' || value === null) return []
  const owner = value as Place['owner']
  return Object.keys(owner).flatMap((name) => {
    const path = `${parent}.${name}`
    return [{ owner, name, path }, ...placesIn(owner[name], path)]
  })
}

function damage({ owner, name }: Place, pick: Pick): void {
  const value = owner[name]
  // Plain assignment to `__proto__` would swap the prototype instead of adding a member of that
  // name.
  const put = (key: string, member: unknown) =>
    Object.defineProperty(owner, key, {
      value: member,
      enumerable: true,
      configurable: true,
      writable: true,
    })
  // The reader passes a value of the right type on, so these reach the converters.
  const sameType = () =>
    put(name, typeof value === 'number' ? pick(ODD_NUMBERS) : pick(INHERITED_NAMES))
  // An array element is spliced out, so later ones move up and no hole remains. The clone keeps
  // the shared constants out of the projects.
  pick([
    () => (Array.isArray(owner) ? owner.splice(Number(name), 1) : delete owner[name]),
    () => put(name, structuredClone(pick(OTHER_TYPES))),
    () => put(name, [[value]]),
    () =>
      put(Array.isArray(owner) ? name : pick(INHERITED_NAMES), { polluted: true, type: 'video' }),
    sameType,
    sameType,
  ])()
}

/** Without a sound display and timeline there is no project to save. */
const FOUNDATION = /^project\.(display(\.width|\.height)?|timeline(\.fps)?)$/

test.for(Array.from({ length: 4 }, (_, part) => part))(
  'random damage costs only what it hit (run %d)',
  async (part) => {
    // Run 1 takes the seeds 1, 5, 9 and so on up to 397, so the four runs split the 400 seeds
    // without overlap.
    for (let seed = part; seed < SEEDS; seed += 4) {
      const pick = pickerOf(seed)
      const { project, files, loaders } = mixedProject()
      const places = [...placesIn(project, 'project'), ...placesIn(files, 'files')]
      // All places are picked before the first damage, so an earlier hit may already have detached
      // the owner of a later one.
      const hit = Array.from({ length: pick([1, 2, 6]) }, () => pick(places))
      for (const place of hit) damage(place, pick)
      const before = JSON.stringify([project, files])
      const story = `seed ${seed}: ${hit.map(({ path }) => path).join(', ')}`

      // A result without a project passes only if a hit lay on the display, its width or height,
      // the timeline or its frame rate. Damaged layers must still give a project.
      for (const result of [
        await importStoredProject(project, loaders),
        importStoredProjectSync(project),
      ]) {
        expect(
          result.issues.filter(({ code }) => !Object.hasOwn(importIssueSeverity, code)),
          story,
        ).toEqual([])
        // Through JSON, as it is saved: the document takes its own frozen projects on trust.
        if (result.project)
          expect(
            () => parseComposition(JSON.parse(JSON.stringify(result.project))),
            story,
          ).not.toThrow()
        else
          expect
            .soft(
              hit.some(({ path }) => FOUNDATION.test(path)),
              `${story}: ${result.issues.at(-1)?.message}`,
            )
            .toBe(true)
      }
      // The snapshot was taken after the damage, so a difference here comes from the import.
      expect(JSON.stringify([project, files]), story).toBe(before)
    }
    // Fails if a damaged `__proto__` member was merged into the prototype that all objects share.
    expect({}).not.toHaveProperty('polluted')
  },
)
