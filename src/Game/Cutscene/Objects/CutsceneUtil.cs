using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

public static class CutsceneUtil
{
    public static Vector3 GetPosition(Matrix4x4 matrix) => matrix.Position;
}
