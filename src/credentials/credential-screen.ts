import { Screen } from '@/core/screen'

export abstract class CredentialScreen extends Screen {
  /** True once the user has left this screen. A late reply must then not navigate or show errors. */
  protected get isLeft() {
    return this.lifespan.phase === 'left' || this.lifespan.phase === 'gone'
  }
}
