import { type BufferGeometry, Triangle } from 'three';
import type { PartViews } from './partView';

const knownAreas = new WeakMap<BufferGeometry, number>();

/** About how many times over the model paints the disc that it stands in, from whichever side it is seen. */
export function layersOf(views: PartViews, radius: number): number {
  let painted = 0;
  for (const { mesh, halo } of views.values()) {
    // On average, a surface shows half its area.
    if (mesh) painted += areaOf(mesh.geometry) / 2;
    if (halo) painted += halo.scale.x * halo.scale.y;
  }
  return painted / (Math.PI * radius ** 2) || 0;
}

function areaOf(geometry: BufferGeometry): number {
  const area = knownAreas.get(geometry) ?? measureArea(geometry);
  knownAreas.set(geometry, area);
  return area;
}

function measureArea(geometry: BufferGeometry): number {
  const { index } = geometry;
  const positions = geometry.getAttribute('position');
  const cornerAt = (place: number) => index?.getX(place) ?? place;
  const triangle = new Triangle();
  let area = 0;
  for (let place = 0; place < (index ?? positions).count; place += 3) {
    triangle.setFromAttributeAndIndices(positions, cornerAt(place), cornerAt(place + 1), cornerAt(place + 2));
    area += triangle.getArea();
  }
  return area;
}
