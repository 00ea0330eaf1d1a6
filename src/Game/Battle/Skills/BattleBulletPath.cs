using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace GameApp.Battle;

/// <summary>How a bullet leaves its straight line: it wobbles, rises or winds.</summary>
[Serializable]
public class BattleBulletPath
{
    public int uid;

    /// <summary>For the authors.</summary>
    public string info = "";

    public bool isMove;

    /// <summary>The bullet's offset from its line.</summary>
    public Curve moveX = new(), moveY = new(), moveZ = new();

    /// <summary>Whether the bullet faces the way that it really takes.</summary>
    public bool isRotation;

    /// <summary>Authored, but not used: <see cref="isRotation"/> turns the bullet along its way.</summary>
    public Curve rotationX = new(), rotationY = new(), rotationZ = new();

    public bool isLoop;

    /// <summary>Whether the curves run with the part of the way that is behind the bullet (0 to 1), not with seconds.</summary>
    public bool isPer;

    /// <summary>Seconds.</summary>
    public float totalTime;
}

/// <summary>The ways of all bullets.</summary>
public class BattleBulletPathCollect : DataAsset
{
    public List<BattleBulletPath> pathList = [];
}

/// <inheritdoc/>
public class OpenBattleBulletPathCollect : BattleBulletPathCollect;
