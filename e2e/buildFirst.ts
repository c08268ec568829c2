import { buildApp } from '../config/buildApp';

export default () => buildApp('browser');
