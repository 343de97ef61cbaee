// read.js PROJECT.pbxproj: prints the number of objects, the number of IDs without an object, and the sources in each of the project's lists.
const text = require('fs').readFileSync(process.argv[2], 'utf8');
const project = require('xcode').project(process.argv[2]).parseSync().hash.project;

const objects = {};
for (const section of Object.values(project.objects)) {
  for (const [id, object] of Object.entries(section)) if (!id.endsWith('_comment')) objects[id] = object;
}
const all = kind => Object.values(objects).filter(object => object.isa === kind);
const pathOf = file => file.path.replaceAll('"', '');
const sources = files => files.map(pathOf).filter(path => path.endsWith('.swift')).sort().join(' ');
const group = all('PBXGroup').find(any => any.path);

console.log(Object.keys(objects).length, 'objects, missing:', text.match(/\b[0-9A-F]{24}\b/g).filter(id => !objects[id]).length);
console.log(pathOf(group));
console.log(sources(all('PBXFileReference')));
console.log(sources(all('PBXBuildFile').map(build => objects[build.fileRef])));
console.log(sources(group.children.map(child => objects[child.value])));
console.log(sources(all('PBXSourcesBuildPhase')[0].files.map(file => objects[objects[file.value].fileRef])));
