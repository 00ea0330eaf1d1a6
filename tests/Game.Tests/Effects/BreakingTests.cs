using System.Linq;
using Brimhold.Engine;
using GameApp.Effect;
using Xunit;

namespace Brimhold.Game.Tests.Effects;

public sealed class BreakingTests
{
    private const int Pieces = 8;

    private static GameObject MakePieces()
    {
        var pieces = new GameObject("pieces");
        for (var i = 0; i < Pieces; i++)
        {
            var piece = new GameObject("piece" + i).Transform;
            piece.SetParent(pieces.Transform, false);
            (piece.LocalPosition, piece.LocalEulerAngles, piece.LocalScale) = (new Vector3(i, 1, 0), new Vector3(0, 30 * i, 5), new Vector3(1, 2, 1));
        }
        return pieces;
    }

    [Fact]
    public void PiecesFlyNearestFirstAndLieInTheirPlacesAgainWhereverTheObjectIs()
    {
        using var stage = new Stage();
        var made = new GameObject("jar");
        made.SetActive(false);
        var jar = made.AddComponent<MeshFlagmentExplode>();
        (jar.noramlPrefab, jar.explodePrefab) = (new GameObject("whole"), MakePieces());
        made.SetActive(true);
        var whole = made.Transform.GetChild(0);
        Transform[] Lying() => [.. made.Transform.GetChild(1)];
        (Vector3, Quaternion, Vector3)[] Places() => [.. Lying().Select(p => (p.LocalPosition, p.LocalRotation, p.LocalScale))];

        jar.ExplodeFragments(new Vector3(7, 1, 0), 2);
        var before = MakePieces().Transform.Select(p => (p.LocalPosition, p.LocalRotation, p.LocalScale)).ToArray();
        stage.Frame(3);
        int[] Flown() => [.. Enumerable.Range(0, Pieces).Where(i => Places()[i] != before[i])];
        Assert.Equal([6, 7], Flown());
        jar.ExplodeFragments(new Vector3(0, 1, 0), 0);
        stage.Frame(3);
        Assert.Equal([0, 1, 2, 3, 4, 6, 7], Flown());
        Assert.Equal(Vector3.Zero, whole.LocalScale);

        // The jar is carried elsewhere while it lies in pieces.
        (made.Transform.Position, made.Transform.EulerAngles) = (new Vector3(40, 0, 9), new Vector3(0, 70, 0));
        jar.ResetFragments();
        Assert.Equal((Vector3.One, Vector3.Zero), (whole.LocalScale, made.Transform.GetChild(1).LocalScale));
        Assert.Equal(before, Places());
        jar.ExplodeFragments(made.Transform.TransformPoint(new Vector3(3, 1, 0)), 1);
        stage.Frame(3);
        Assert.Equal([3], Flown());
    }
}
