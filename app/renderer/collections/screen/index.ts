export { storedCollectionPrompt } from './stored-hints.ts'
export { type LoadedCollection, useCollectionLoad } from './use-collection-load.ts'
export { type CollectionScreen, useCollectionScreen } from './use-collection-screen.ts'
export { MAX_COLLECTION_NAME_LENGTH } from './use-page-actions.ts'
