using System;
using Brimhold.Engine;
using Framework.AT.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>For authors: which custom clips and events the game's scripts know, and what they take.</summary>
public class CutsceneCustomAgent : DataAsset
{
    public AgentUnit[] vEvents = [];
    public AgentUnit[] vClips = [];
}

[Serializable]
public class AgentUnit
{
    public static readonly AgentUnit DEF = new();

    public string name = "";
    public string tip = "";
    /// <summary>The number by which the scripts know it.</summary>
    public uint customType;
    public ushort version;
    public ParamData[] inputVariables = [];
    public ParamData[] outputVariables = [];

    [Serializable]
    public struct ParamData
    {
        public string? name;
        public EVariableType type;
        public string? defaultValue;
        public string? displayType;
        public bool canEdit;
    }
}
