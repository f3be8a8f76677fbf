import { readEditorDocument } from '@kavrix/editor-document'
import { faceDetectionsSchema, type Project, signedDetectionsSchema } from '@kavrix/service-records'

import type { TestClient } from './test-service.ts'

/** A project's composition, the videos of its main row and its detection file, as the page reads them. */
export async function openClip({ ask }: TestClient, { projectId, document }: Project) {
  const { project } = readEditorDocument(await (await fetch(document.url)).json())
  const signed = await ask(signedDetectionsSchema, 'GET', `projects/${projectId}/detections`)
  const file: unknown = await (await fetch(signed.detections[0]!.url)).json()
  return {
    composition: project,
    shots: project.timeline.layers[0]!.clips.filter((clip) => clip.kind === 'video'),
    detections: faceDetectionsSchema.parse(file),
  }
}
