import { Box3, type Mesh, Sphere, Vector3 } from 'three';

/** The room that a model takes, from whichever side the turntable shows it. */
export interface ModelExtent {
  frameBox: Box3;
  /** Of the sphere about the box's centre that holds the model. */
  radius: number;
  /** Of the upright cylinder about that centre that holds it. */
  levelRadius: number;
}

/** A mesh is sampled rather than read whole, since a scene is measured again at each reveal. */
const samplesPerMesh = 61;

/** Gathers what must stay in view. */
export class ExtentMeter {
  private readonly box = new Box3();
  private readonly spheres: Sphere[] = [];

  /** Its world matrix must be up to date. */
  addMesh(mesh: Mesh): void {
    const positions = mesh.geometry.getAttribute('position');
    const stride = Math.ceil(positions.count / samplesPerMesh);
    for (let index = 0; index < positions.count; index += stride) {
      const point = new Vector3().fromBufferAttribute(positions, index);
      this.spheres.push(new Sphere(point.applyMatrix4(mesh.matrixWorld), 0));
    }
    this.box.expandByObject(mesh);
  }

  /** The whole circle of a level orbit. */
  addOrbit(center: Vector3, radius: number): void {
    this.spheres.push(new Sphere(center, radius));
    this.box.union(new Box3().setFromCenterAndSize(center, new Vector3(2 * radius, 0, 2 * radius)));
  }

  /** `null` when nothing was added. */
  read(): ModelExtent | null {
    const { box } = this;
    if (box.isEmpty()) return null;
    const middle = box.getCenter(new Vector3());
    const extent = { frameBox: box, radius: 0, levelRadius: 0 };
    for (const { center, radius } of this.spheres) {
      const level = Math.hypot(center.x - middle.x, center.z - middle.z) + radius;
      extent.levelRadius = Math.max(extent.levelRadius, level);
      extent.radius = Math.max(extent.radius, Math.hypot(level, center.y - middle.y));
    }
    return extent;
  }
}
