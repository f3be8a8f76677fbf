import { AppPageLayout } from '../../shell/page/index.ts'
import { ProjectsLibrary } from './projects-library.tsx'

export function ProjectsPage() {
  return (
    <AppPageLayout fillContent isEdgeToEdge>
      <ProjectsLibrary />
    </AppPageLayout>
  )
}
