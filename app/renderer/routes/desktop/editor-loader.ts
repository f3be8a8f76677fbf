import { data, type LoaderFunctionArgs, redirect, redirectDocument } from 'react-router'

import {
  type CollectionSummary,
  createDesktopDomain,
  type Domain,
  ProjectNotFoundError,
  type ProjectSummary,
  type User,
} from '../../foundation/api/index.ts'

export type EditorLoaderData = {
  reportUser: Pick<User, 'id' | 'email'>
  domain: Domain
  project: ProjectSummary
  collectionId: string | null
  projectName: string | null
}

export function editorClientLoader(location: LoaderFunctionArgs): Promise<EditorLoaderData> {
  return loadEditor(location, createDesktopDomain())
}

export async function loadEditor(
  { params, request }: Pick<LoaderFunctionArgs, 'params' | 'request'>,
  domain: Domain,
): Promise<EditorLoaderData> {
  if (!domain.getSessionContext().fetchMe()) throw redirect('/sign-in')
  const collectionId = new URL(request.url).searchParams.get('collectionId')
  const [user, project] = await Promise.all([
    domain.getUserContext().fetchMe(),
    projectOrNull(domain, params.id ?? ''),
  ]).catch((error: unknown) => {
    // The service may have ended the session only now. The page starts anew then, so that the next
    // person to sign in finds nothing of this one's.
    throw domain.getSessionContext().fetchMe() ? error : redirectDocument('/sign-in')
  })
  if (!project) throw data(null, { status: 404 })
  const collection = collectionId ? await collectionOrNull(domain, collectionId) : null
  return {
    reportUser: { id: user.id, email: user.email },
    domain,
    project,
    collectionId,
    projectName: collection?.name ?? null,
  }
}

/** Only the service can say that a project does not exist; any other failure is an error. */
async function projectOrNull(domain: Domain, projectId: string): Promise<ProjectSummary | null> {
  try {
    return await domain.getProjectContext().getProjectById(projectId, { shouldReadDocument: false })
  } catch (error) {
    if (error instanceof ProjectNotFoundError) return null
    throw error
  }
}

async function collectionOrNull(
  domain: Domain,
  collectionId: string,
): Promise<CollectionSummary | null> {
  try {
    return await domain.getCollectionContext().getCollectionById(collectionId)
  } catch {
    return null
  }
}
