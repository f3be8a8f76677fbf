import { StudioProvider } from '../project/index.ts'
import { TrimModal, type TrimModalProps } from './trim-modal.tsx'

/** The trim dialog for a clip that belongs to no studio project. */
export function StudioClipTrimModal(props: TrimModalProps) {
  return (
    <StudioProvider>
      <TrimModal {...props} />
    </StudioProvider>
  )
}
