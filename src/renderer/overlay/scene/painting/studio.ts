import { clamp } from '@common/numbers';
import {
  type Box3,
  Color,
  DirectionalLight,
  HemisphereLight,
  type Light,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  PMREMGenerator,
  Vector3,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from 'three';
import { RoomEnvironment } from 'three/addons/environments/RoomEnvironment.js';
import { blobTexture } from '../model/lightTextures';

const roomBlur = 0.04;
/** Enough for reflections this blurred, and quick to prepare as a scene opens. */
const roomPixels = 128;
const shadowEdgePixels = 48;

function lamp(color: string, intensity: number, ...position: [number, number, number]): Light {
  const light = new DirectionalLight(color, intensity);
  light.position.set(...position);
  return light;
}

export function studioLights(): Light[] {
  const sky = new HemisphereLight('#ffffff', '#cdbd9f', 0.85);
  const key = lamp('#fff3e2', 2.3, 3.5, 6, 5);
  const rim = lamp('#dde8ff', 1.6, -4.5, 3.5, -5.5);
  const fill = lamp('#ffffff', 0.45, -4, 1.5, 3);
  return [sky, key, rim, fill];
}

/** A grey room with a few bright panels, for materials to reflect. */
export function prefilteredRoom(context: WebGLRenderer): WebGLRenderTarget {
  const generator = new PMREMGenerator(context);
  const room = new RoomEnvironment();
  const environment = generator.fromScene(room, roomBlur, undefined, undefined, { size: roomPixels });
  room.dispose();
  generator.dispose();
  return environment;
}

/** The soft spot under a model that stands on or near the floor. */
export class ContactShadow {
  readonly mesh = new Mesh(
    new PlaneGeometry(1, 1).rotateX(-Math.PI / 2),
    new MeshBasicMaterial({ map: blobTexture(new Color('#1a1410'), 0.55), transparent: true, depthWrite: false }),
  );

  constructor() {
    this.mesh.visible = false;
    // Its near side can reach the bottom of the canvas, where it fades rather than being cut off.
    this.mesh.material.onBeforeCompile = (shader) => {
      const fade = `diffuseColor.a *= smoothstep(0.0, ${shadowEdgePixels.toFixed(1)}, gl_FragCoord.y);`;
      shader.fragmentShader = shader.fragmentShader.replace('#include <alphatest_fragment>', fade);
    };
  }

  placeUnder(box: Box3): void {
    const { x: width, y: height, z: depth } = box.getSize(new Vector3());
    const bottom = box.min.y;
    this.mesh.scale.set(1.25 * width + 0.3, 1, 1.25 * depth + 0.3);
    box.getCenter(this.mesh.position).setY(Math.min(0, bottom) + 0.002);
    // Under a wide, low model a full shadow is only a stain.
    this.mesh.material.opacity = clamp(height / Math.max(width, depth), 0.3, 1);
    this.mesh.visible = bottom > -0.08 && bottom < 0.6;
  }

  dispose(): void {
    this.mesh.geometry.dispose();
    this.mesh.material.map?.dispose();
    this.mesh.material.dispose();
  }
}
