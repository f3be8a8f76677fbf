import { expect, test } from 'vitest'

import type { AgentBrief } from '../../../foundation/api/index.ts'
import {
  applyPriorProject,
  briefDraftOf,
  mergeBriefResources,
  spokenLanguageOf,
} from './brief-draft.ts'
import { editedBriefOf, isBriefDraftChanged } from './edited-brief.ts'

const BRIEF: AgentBrief = {
  goal: 'EDIT',
  request: 'Edit it',
  format: { aspect: '9:16' },
  outputs: 1,
  language: 'es-MX',
  platforms: [],
  media: ['video'],
  tier: 'standard',
  level: 'advanced',
}
const SAVED = { summary: 'Warm', colors: ['#FFE135'], hasBrandAssets: false }

test('an untouched brief is sent again only when a saved look or an earlier edit joins it', () => {
  const plain = briefDraftOf(BRIEF, null)
  expect(isBriefDraftChanged(BRIEF, plain, null)).toBe(false)

  const branded = briefDraftOf(BRIEF, SAVED)
  expect(isBriefDraftChanged(BRIEF, branded, SAVED)).toBe(true)
  expect(editedBriefOf(BRIEF, branded, SAVED, true)).toEqual({
    ...BRIEF,
    style: { summary: 'Warm', colors: ['#FFE135'] },
  })

  const priorProject = { projectId: 'earlier', revision: 3 }
  const following = applyPriorProject(plain, priorProject)
  expect(isBriefDraftChanged(BRIEF, following, null)).toBe(true)
  expect(editedBriefOf(BRIEF, following, null, true).refs).toEqual({ priorProject })
})

test('a saved logo joins the colour that the chat asked for', () => {
  const saved = { ...SAVED, logo: 'mark' }
  const brief: AgentBrief = { ...BRIEF, style: { summary: undefined, colors: ['#112233'] } }
  const draft = briefDraftOf(brief, saved)
  expect(isBriefDraftChanged(brief, draft, saved)).toBe(true)
  const edited = editedBriefOf(brief, draft, saved, true)
  expect(edited.style).toEqual({ colors: ['#112233'], logo: 'mark' })
  expect(isBriefDraftChanged(edited, briefDraftOf(edited, saved), saved)).toBe(false)

  const bare: AgentBrief = { ...BRIEF, style: { summary: undefined, logo: null } }
  expect(isBriefDraftChanged(bare, briefDraftOf(bare, saved), saved)).toBe(false)
  expect(editedBriefOf(bare, briefDraftOf(bare, saved), saved, true).style).toEqual({ logo: null })
})

test('the basic level drops the look and keeps the references to a format', () => {
  const media = (['style', 'format', 'both'] as const).map((use) => ({ mediaId: use, use }))
  const brief: AgentBrief = {
    ...BRIEF,
    refs: { media },
    editStyle: { family: 'bold' },
    resources: [{ mediaId: 'logo' }],
  }
  const edited = editedBriefOf(
    brief,
    { ...briefDraftOf(brief, SAVED), level: 'basic' },
    SAVED,
    false,
  )
  expect(edited).toEqual({ ...BRIEF, level: 'basic', refs: { media: [media[1]] } })
})

test('the draft follows the conversation’s resources and the spoken language', () => {
  const before = [{ mediaId: 'gone' }, { mediaId: 'noted', note: null }]
  const after = [
    { mediaId: 'new', note: null },
    { mediaId: 'noted', note: 'At the end' },
  ]
  expect(mergeBriefResources([{ mediaId: 'own' }, ...before], before, after)).toEqual([
    { mediaId: 'own' },
    after[1],
    after[0],
  ])
  expect(['es', 'en', null].map((detected) => spokenLanguageOf('es-MX', detected))).toEqual([
    'es-MX',
    'en',
    'es-MX',
  ])
})
