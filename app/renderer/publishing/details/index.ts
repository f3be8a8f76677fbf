export { PublicationDialog } from './publication-dialog.tsx'
export { STATUS_LOOKS } from './publication-facts.tsx'
export { ScheduledPublicationList } from './scheduled-publication-list.tsx'
