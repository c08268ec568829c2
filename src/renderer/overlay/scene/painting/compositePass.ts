/*
 * Renders a scene into a half-float, multisampled target, then draws that target as one
 * full-screen quad on the canvas. Both steps share one set of uniforms that point at the target's
 * colour and depth textures, so later calls only write new values into them. `resize` has to run
 * before the first `render`, because the target starts at a single pixel and the outline radius at
 * 0.
 */
import {
  AlwaysDepth,
  Color,
  DepthTexture,
  HalfFloatType,
  type PerspectiveCamera,
  type Scene,
  ShaderMaterial,
  Vector2,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three';
import { FullScreenQuad } from 'three/addons/postprocessing/Pass.js';
import fragmentShader from './composite.frag?raw';
import vertexShader from './composite.vert?raw';

const outlinePoints = 2;
const darkBackdropHaloOpacity = 0.22;

/** Draws a scene offscreen in linear light, then tones and outlines it over what the canvas already shows. */
export class CompositePass {
  private readonly target = new WebGLRenderTarget(1, 1, {
    type: HalfFloatType,
    samples: 4,
    depthTexture: new DepthTexture(1, 1),
  });
  private readonly uniforms = {
    sceneColor: { value: this.target.texture },
    sceneDepth: { value: this.target.depthTexture },
    texel: { value: new Vector2() },
    radius: { value: 0 },
    near: { value: 0 },
    far: { value: 0 },
    lineColor: { value: new Color('#1e1a17') },
    lineOpacity: { value: 0.88 },
    haloColor: { value: new Color('#ffffff') },
    haloOpacity: { value: 0 },
  };
  private readonly material = new ShaderMaterial({
    vertexShader,
    fragmentShader,
    uniforms: this.uniforms,
    transparent: true,
    premultipliedAlpha: true,
    depthFunc: AlwaysDepth,
  });
  private readonly quad = new FullScreenQuad(this.material);

  constructor(isOnPaper: boolean) {
    this.uniforms.haloOpacity.value = isOnPaper ? 0 : darkBackdropHaloOpacity;
  }

  resize(pixelWidth: number, pixelHeight: number, ratio: number): void {
    this.target.setSize(pixelWidth, pixelHeight);
    this.uniforms.texel.value.set(1 / pixelWidth, 1 / pixelHeight);
    // The radius is in target pixels, so it keeps its size in points at any ratio: 2 points at a
    // ratio of 1.5 are 3 pixels.
    this.uniforms.radius.value = outlinePoints * ratio;
  }

  render(context: WebGLRenderer, scene: Scene, camera: PerspectiveCamera): void {
    context.setRenderTarget(this.target);
    // `ScenePainter` turns `autoClear` off, so without this call the previous frame would stay in
    // the target.
    context.clear();
    context.render(scene, camera);

    // Copied on each frame, because `SceneCamera` may move the far plane whenever it reframes.
    this.uniforms.near.value = camera.near;
    this.uniforms.far.value = camera.far;
    context.setRenderTarget(null);
    this.quad.render(context);
  }

  dispose(): void {
    this.target.depthTexture?.dispose();
    this.target.dispose();
    this.material.dispose();
    this.quad.dispose();
  }
}
