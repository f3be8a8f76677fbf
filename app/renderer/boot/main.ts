import './validation.ts'
import './history.ts'
import '../design-system/styles.css'

import { startPage } from './start-page.tsx'

void startPage()
