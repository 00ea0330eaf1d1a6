using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>The asset with all guides, one text for each.</summary>
public class GuideDatas : DataAsset
{
    /// <summary>The one that was loaded last.</summary>
    public static GuideDatas? ms_Instacne;

    public TextAsset?[] datas = [];

    private readonly Dictionary<int, GuideGroup> m_vDatas = [];

    public static Dictionary<int, GuideGroup>? AllDatas => Current?.m_vDatas;

    public Dictionary<int, GuideGroup> allDatas => m_vDatas;

    private static GuideDatas? Current => ms_Instacne ? ms_Instacne : null;

    public static void InitData(bool bForce) => Current?.Init(bForce);

    public static GuideGroup? GetGuideGroup(int id) => Current?.GetGuide(id);

    public GuideGroup? GetGuide(int id) => AllDatas?.GetValueOrDefault(id);

    /// <param name="bForceInit">Links the nodes again, and sets all ports back.</param>
    public void Init(bool bForceInit)
    {
        if (m_vDatas.Count == 0)
            Mapping();
        foreach (var group in m_vDatas.Values)
            group.Init(bForceInit);
    }

    /// <summary>Reads the texts. Of two guides with one number the first one counts; one that can't be read is left out.</summary>
    public void Mapping()
    {
        if (datas is null)
            return;
        m_vDatas.Clear();
        foreach (var text in datas)
        {
            if (text && Read(text) is { } group)
                m_vDatas.TryAdd(group.Guid, group);
        }
    }

    protected override void OnEnable()
    {
        ms_Instacne = this;
        Mapping();
    }

    private static GuideGroup? Read(TextAsset text)
    {
        try
        {
            var group = JsonMap.FromJson<GuideGroup>(text.Text);
            Mend(ref group.vTriggers);
            Mend(ref group.vExcudes);
            Mend(ref group.vSteps);
            Mend(ref group.vOperates);
            Mend(ref group.vPorts);
            return group;
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"reading the guide \"{text.Name}\"");
            return null;
        }
    }

    private static void Mend<T>(ref List<T> list) where T : class
    {
        list ??= [];
        list.RemoveAll(entry => entry is null);
    }
}
