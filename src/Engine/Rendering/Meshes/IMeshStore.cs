namespace Brimhold.Engine;

/// <summary>Keeps the vertices of a mesh that changes in a way of its own.</summary>
internal interface IMeshStore
{
    /// <summary>Sends what has changed and makes the mesh the current one.</summary>
    /// <returns>false when the part has nothing to draw</returns>
    bool Bind(int part, out int firstByte, out int count);
}
