import type { EditorDocument } from '@kavrix/editor-document'

import type { Project } from '../../foundation/api/index.ts'
import { ProjectGate } from '../project-gate.tsx'
import { useClipSentenceModel, useVideoSentenceModel } from './sentences/use-sentence-models.ts'
import { TrimPanel } from './trim-panel.tsx'

type Opened = { project: Project; document: EditorDocument }

export function ClipSentencesScreen({ projectId }: { projectId: string }) {
  return (
    <ProjectGate projectId={projectId}>
      {(project, document) => <ClipSentences project={project} document={document} />}
    </ProjectGate>
  )
}

export function VideoSentencesScreen({ projectId }: { projectId: string }) {
  return (
    <ProjectGate projectId={projectId}>
      {(project, document) => <VideoSentences project={project} document={document} />}
    </ProjectGate>
  )
}

function ClipSentences({ project, document }: Opened) {
  const model = useClipSentenceModel(project, document)
  return <TrimPanel project={project} document={document} model={model} />
}

function VideoSentences({ project, document }: Opened) {
  const model = useVideoSentenceModel(project, document)
  return <TrimPanel project={project} document={document} model={model} />
}
