/*
 * Picks the screen for the open tool and gives it what it needs from the result. Quality works
 * from the result alone; the other tools need a project, and without one only the sentences tool
 * has a body, which edits the transcript found in context. Where there is nothing to show, the
 * body is null.
 */
import { type ReactElement, useContext } from 'react'

import {
  type CollectionResult,
  isEditedResult,
  resultProjectId,
} from '../../features/collection-results/index.ts'
import { CaptionsToolScreen } from '../captions/index.ts'
import { FramingToolScreen } from '../framing-tool/index.ts'
import { HookTool } from '../hook-tool/index.ts'
import { ProjectGate } from '../project-gate.tsx'
import { QualityPanel } from '../quality/index.ts'
import { type ClipsStudioTool, ResultTranscriptContext, useClipsStudio } from '../studio/index.ts'
import { type SentenceEdits, TextPanel } from '../text-tool/index.ts'
import { ClipSentencesScreen, VideoSentencesScreen } from '../transcript/index.ts'

/**
 * The edits belong to the caller, so they outlast a change of tool, which unmounts this content.
 */
export type ToolSubject = {
  result: CollectionResult
  editedResultCount: number
  sentenceEdits: SentenceEdits
  onChangeSentences: (edits: SentenceEdits) => void
}

/** The body of one tool for one result. It fills a column and scrolls by itself. */
export function ToolContent({
  tool,
  ...subject
}: ToolSubject & { tool: ClipsStudioTool }): ReactElement | null {
  const { result } = subject
  const source = useClipsStudio()?.source
  const projectId = resultProjectId(result)
  // Must come before the project check, or a result without a project would lose its quality
  // panel.
  if (tool === 'quality') return <QualityPanel result={result} />
  // The key starts the text panel afresh for another result, so no selection carries over.
  if (!projectId) return tool === 'sentences' ? <ResultText key={result.id} {...subject} /> : null
  switch (tool) {
    case 'sentences':
      if (isEditedResult(result)) return <VideoSentencesScreen projectId={projectId} />
      return <ClipSentencesScreen projectId={projectId} />
    case 'captions':
      return <CaptionsToolScreen projectId={projectId} />
    case 'framing':
      // Framing needs the studio's source media and stays empty outside a studio or until there is
      // a source.
      return source ? <FramingToolScreen projectId={projectId} media={source} /> : null
    case 'hook':
      return (
        <ProjectGate projectId={projectId}>
          {(project, document) => <HookTool project={project} document={document} />}
        </ProjectGate>
      )
  }
}

/**
 * Without a transcript context the status is "missing" and the sentences are null, which is not
 * the same as an empty list.
 */
function ResultText({ result, editedResultCount, sentenceEdits, onChangeSentences }: ToolSubject) {
  const transcript = useContext(ResultTranscriptContext)
  return (
    <TextPanel
      result={result}
      hasSiblingVersion={editedResultCount > 1}
      edits={sentenceEdits}
      sentences={transcript?.sentences ?? null}
      transcriptStatus={transcript?.status ?? 'missing'}
      onChange={onChangeSentences}
    />
  )
}
