// Copies a picture over the whole target.
#shader Hidden/Copy
#property _MainTex texture black

#pass Copy
#cull off
#depth test always write off
#vertex
#include full-screen
#fragment
#include full-screen
void main() { result = texture(_MainTex, uv); }
