using System;
using System.Globalization;
using System.Linq;
using System.Text;
using Brimhold.Engine;

namespace Brimhold.Game.Guide;

/// <summary>For authors: turns the markers that they have placed for the guide's small battle into what the scripts want.</summary>
public class GuideBattleConfig : Behaviour
{
    /// <summary>Cells of the field.</summary>
    public float mapXlen = 20;

    /// <inheritdoc cref="mapXlen"/>
    public float mapZlen = 20;

    /// <summary>The size of a cell.</summary>
    public float space = 7;

    public Transform? EnemyCt;
    public Transform? EnemyMoveCt;
    public Transform? PlayerCt;
    public Transform? PlayerMoveCt;
    public Transform? EnemyCatchCt;
    public Transform? EnemyDisappearCt;
    public Transform? PlayerDisappearCt;

    public enum MarkType
    {
        JustPos = 0,
        Enemy = 1,
        Player = 2,
    }

    public static int Compare(LandMarkGizmod p1, LandMarkGizmod p2) => p1.Id.CompareTo(p2.Id);

    /// <summary>Writes the scripts' tables of places to the log.</summary>
    public void createLuaDefineCode()
    {
        var text = new StringBuilder();
        Add("EnemyPosi", EnemyCt);
        Add("EnemyMovePosi", EnemyMoveCt);
        Add("PlayerPosi", PlayerCt);
        Add("PlayerMovePosi", PlayerMoveCt);
        Add("EnemyDisappearPosi", EnemyDisappearCt);
        Add("EnemyCatchPosi", EnemyCatchCt);
        Add("PlayerDisappearPosi", PlayerDisappearCt);
        EngineLog.Write(text.ToString());

        void Add(string name, Transform? places)
        {
            if (places)
                createArrayStr(text, "MiniBattleDefine." + name, places.GetComponentsInChildren<LandMarkGizmod>());
        }
    }

    public void createArrayStr(StringBuilder sb, string varName, LandMarkGizmod[] ary)
    {
        Array.Sort(ary, Compare);
        var places = ary.Select(marker => marker.Transform.LocalPosition).Select(p => string.Create(CultureInfo.InvariantCulture, $"{{{p.x}, {p.z}}}"));
        sb.Append('\n').Append(varName).Append("={").AppendJoin(',', places).Append('}');
    }
}

/// <summary>A place of the guide's small battle.</summary>
public class LandMarkGizmod : Behaviour
{
    public GuideBattleConfig.MarkType markType;
    public bool IsBoss;
    public short Id;
}
