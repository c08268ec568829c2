import { errorMessage } from '@common/errors';
import type { Size } from '@common/geometry/rect';
import { type PerspectiveCamera, Scene, type Texture, WebGLRenderer, type WebGLRenderTarget } from 'three';
import { paintedGlowLayer } from '../model/partView';
import type { SceneModel } from '../model/sceneModel';
import { CompositePass } from './compositePass';
import { ContactShadow, prefilteredRoom, studioLights } from './studio';

/** All that needs the graphics processor: the shadow pass, the lit scene and the composite over both. */
export class ScenePainter {
  readonly shadow = new ContactShadow();
  private readonly scene = new Scene().add(...studioLights());
  private readonly shadowScene = new Scene().add(this.shadow.mesh);
  private readonly room: WebGLRenderTarget;
  private readonly composite: CompositePass;

  /** `null` when the canvas gives no 3-D context. */
  static create(canvas: HTMLCanvasElement, isOnPaper: boolean): ScenePainter | null {
    try {
      const context = new WebGLRenderer({ canvas, alpha: true, antialias: true, powerPreference: 'high-performance' });
      return new ScenePainter(context, isOnPaper);
    } catch (error) {
      console.warn(`⚠️ A 3-D model cannot be drawn: ${errorMessage(error)}`);
      return null;
    }
  }

  private constructor(
    private readonly context: WebGLRenderer,
    private readonly isOnPaper: boolean,
  ) {
    this.room = prefilteredRoom(context);
    this.composite = new CompositePass(isOnPaper);
    context.autoClear = false;
    context.setClearColor('black', 0);
  }

  get environment(): Texture {
    return this.room.texture;
  }

  show({ root, guideRoot }: SceneModel): void {
    this.scene.add(root);
    this.shadowScene.add(guideRoot);
  }

  applyRatio({ width, height }: Size, ratio: number): void {
    this.context.setDrawingBufferSize(width, height, ratio);
    const canvas = this.context.domElement;
    this.composite.resize(canvas.width, canvas.height, ratio);
  }

  render(camera: PerspectiveCamera): void {
    this.context.clear();
    this.context.render(this.shadowScene, camera);
    this.composite.render(this.context, this.scene, camera);
    if (!this.isOnPaper) return;
    camera.layers.set(paintedGlowLayer);
    this.context.render(this.scene, camera);
    camera.layers.set(0);
  }

  dispose(): void {
    this.composite.dispose();
    this.shadow.dispose();
    this.room.dispose();
    this.context.dispose();
    // A page has few contexts and loses its oldest, the orb's, when they run out; so this one is not left to the collector.
    this.context.forceContextLoss();
  }
}
