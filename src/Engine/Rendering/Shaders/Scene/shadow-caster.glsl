// The depth of things whose own shader has no pass for shadows.
#shader Hidden/ShadowCaster
#pass ShadowCaster
#cull off
#vertex
void main() { gl_Position = toClip(toWorld(Position)); }
#fragment
void main() { }
