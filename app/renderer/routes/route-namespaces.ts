import type { CatalogNamespace } from '../foundation/locale/index.ts'

/** The groups of translation namespaces that routes compose their lists from. */
export const ROUTE_NAMESPACES = {
  COMMON: [
    'common',
    'home',
    'layout',
    'settings',
    'auth',
    'shared',
    'not_found',
    'error',
    'setup',
    'create_flow',
    'workspace',
    'credits',
  ],
  EDITOR: ['editor'],
  ONBOARDING: ['onboarding'],
  CALENDAR: ['calendar'],
  STUDIO: ['studio', 'setup'],
  RESULTS: ['results'],
  COLLECTION: ['collection_v2', 'editor', 'native-editor', 'projects'],
  CREATE: ['create'],
  CREATE_FLOW: ['proposal', 'proposal_studio'],
  ASSISTANT: [
    'assistant',
    'layout',
    'workspace',
    'home',
    'common',
    'credits',
    'proposal_studio',
    'studio',
  ],
  PROJECTS: ['projects', 'native-editor', 'layout'],
} as const satisfies Record<string, readonly CatalogNamespace[]>
