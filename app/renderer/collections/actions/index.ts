export { CollectionDialogs } from './collection-dialogs.tsx'
export { CollectionHeaderMenu } from './collection-header-menu.tsx'
