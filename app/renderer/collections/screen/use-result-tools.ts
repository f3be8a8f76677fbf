import {
  toolUnavailableReason,
  useActiveTool,
  useClipSentences,
  useCloseUnavailableTool,
  useResultSource,
} from '../../clip-tools/studio/index.ts'
import type {
  CollectionResult,
  CollectionResults,
} from '../../features/collection-results/index.ts'
import type { LoadedCollection } from './use-collection-load.ts'
import { useSentenceEditsStore } from './use-sentence-edits-store.ts'

/** What the clip tools need to know of the selected result, and which of them is open. */
export function useResultTools(
  { collection, projects }: LoadedCollection,
  results: CollectionResults,
  selected: CollectionResult | null,
) {
  const project = projects.find(({ id }) => id === selected?.projectId)
  const transcript = useClipSentences(selected, project)
  // Runs of different ways may have filled the collection.
  const originRunId = project?.originRunId ?? collection.originRunId
  const toolInputs = useResultSource({ originRunId }, transcript.status, selected?.projectId)
  const layout = useActiveTool()
  useCloseUnavailableTool(layout.tool, selected, toolInputs, layout.closeTool)

  const edits = useSentenceEditsStore()
  const sentencesKey = selected?.projectId ?? selected?.id ?? ''
  return {
    transcript,
    originRunId,
    toolInputs,
    layout,
    toolContent: {
      editedResultCount: results.edited.length,
      sentenceEdits: edits.editsOf(sentencesKey),
      onChangeSentences: (patch: Parameters<typeof edits.update>[1]) =>
        edits.update(sentencesKey, patch),
    },
    closeToolUnlessItServes(result: CollectionResult): void {
      if (layout.tool && toolUnavailableReason(layout.tool, result, toolInputs)) layout.closeTool()
    },
  }
}
