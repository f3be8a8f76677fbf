export {
  AlertDialog,
  AlertDialogCancel,
  AlertDialogContent,
  AlertDialogDescription,
  AlertDialogOverlay,
  AlertDialogPortal,
  AlertDialogTitle,
} from './alert-dialog.tsx'
export { FilledPathIcon, PlayheadMarkerIcon, RecordMarkIcon } from './glyphs.tsx'
export { PanelHeader } from './panel-header.tsx'
export { ProjectBreadcrumb } from './project-breadcrumb.tsx'
export { ProjectModeSwitch } from './project-mode-switch.tsx'
export { ApplyToAllDialog } from './apply-to-all-dialog.tsx'
