/*
 * Builds project summaries for tests by converting one fixed answer with projectSummaryOf and
 * laying the wanted changes over the result.
 */
import { type ProjectSummary, projectSummaryOf } from '../../../foundation/api/index.ts'

const LONG_AGO = '2020-01-01T00:00:00Z'

/** A finished vertical clip that a run made, named after its id. */
export function testProject(
  id: string,
  changes: Partial<Record<keyof ProjectSummary, unknown>> = {},
) {
  const summary = projectSummaryOf({
    projectId: id,
    title: id,
    type: 'CLIP',
    width: 1080,
    height: 1920,
    headRevision: 1,
    document: { url: '' },
    originRunId: 'run',
    posterUrl: 'data:,',
    durationMs: 20_000,
    createdAt: LONG_AGO,
    updatedAt: LONG_AGO,
  })
  // The changes skip the conversion, so a test can set a field to undefined or to a wrong type,
  // such as the string '1' for originOutput.
  return { ...summary, ...changes } as ProjectSummary
}
