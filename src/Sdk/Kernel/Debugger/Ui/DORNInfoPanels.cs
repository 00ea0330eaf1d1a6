using System;
using System.Collections.Generic;
using System.Security.Cryptography;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Debugger.Utils;
using ORN.Foundation.Wrappers.Helpers;

namespace ORN.Debugger.UI;

public abstract class DORNInfoPanelBase : Behaviour
{
    public abstract void RefreshUI();
}

public enum DORNTextInfoPanelType
{
    TomlConf = 0,
    AppConf = 1,
}

/// <summary>One of the SDK's configurations as JSON text.</summary>
public class DORNTextInfoPanel : DORNInfoPanelBase
{
    private DORNTextInfoPanelType panelType;
    private Text? contentText;

    public void SetPanelType(DORNTextInfoPanelType type) => panelType = type;

    public override void RefreshUI()
    {
        contentText = GameObject.BindChildComponent(contentText, "TextInfoPanel.Content.Text");
        contentText?.text = panelType == DORNTextInfoPanelType.TomlConf
            ? ORNDebuggerConfigManager.ShareInstance().GetTomlConfig()
            : ComponentManager.DataCenterCmpt().Appconf is { } configuration ? ORNJObjectSafe.Parse(configuration.GetRawString()).ToString() : "";
    }
}

/// <summary>The facts about device, game and SDK, in two columns on a lying screen.</summary>
public class DORNBaseInfoPanel : DORNInfoPanelBase
{
    private const string TAG = "DGInfoPanel", Cell = "ORNSDK/Debugger/Prefabs/DORNInfoPanelCell", VPN = "VPN";
    private const float RowHeight = 36;

    private readonly DORNInfoPanelModel infoPanelModel = new();
    private GridGroup? gridLayoutGroup;
    private DORNInfoCell? vpnInfoCell;
    private string isVPN = "unknown";

    public override void RefreshUI()
    {
        gridLayoutGroup = GameObject.BindChildComponent(gridLayoutGroup, "InfoPanel.Content");
        if (!gridLayoutGroup)
            return;
        Fit(gridLayoutGroup, ApplicationHelper.IsPortrait());
        infoPanelModel.Fill(isVPN);
        BuildCells(gridLayoutGroup);
        RequestIsVPN();
    }

    private static void Fit(GridGroup grid, bool isPortrait)
    {
        var margin = isPortrait ? 40 : 80;
        grid.Padding = new Padding(margin, margin, grid.Padding.top, grid.Padding.bottom);
        grid.CellSize = new Vector2(isPortrait ? 540 : 500, RowHeight);
        grid.Spacing = new Vector2(40, 0);
        (grid.Constraint, grid.ConstraintCount) = (GridConstraint.FixedColumns, isPortrait ? 1 : 2);
    }

    private void BuildCells(GridGroup grid)
    {
        for (var i = grid.Transform.ChildCount - 1; i >= 0; i--)
            DestroyNow(grid.Transform.GetChild(i).GameObject);
        if (BuiltIn.Load<GameObject>(Cell) is not { } template)
        {
            DORNLogUtils.Error(TAG, "load prefab failed: " + Cell);
            return;
        }
        foreach (var model in infoPanelModel.GetInfoList())
        {
            var made = Copy(template, grid.Transform);
            var cell = made.GetComponent<DORNInfoCell>() ?? made.AddComponent<DORNInfoCell>();
            cell.SetupInfo(model);
            if (model.Key == VPN)
                vpnInfoCell = cell;
        }
    }

    private void RequestIsVPN()
    {
        if (DORNGlobalGameObject.ShareInstance() is not { } root)
            return;
        try
        {
            new DebugModelService(root).GetBaseInfo(info => Show(info.IPType == 1 ? "YES" : "NO"), message => Show("failed : " + message));
        }
        catch (Exception e) when (e is CryptographicException or FormatException)
        {
            // The settings of the debug platform can't be read.
            Show("failed : " + e.Message);
        }

        void Show(string text)
        {
            DORNLogUtils.Debug(TAG, "isVPN : " + text);
            isVPN = text;
            if (vpnInfoCell)
                vpnInfoCell.SetupInfo(new DORNInfoModel(VPN, text));
        }
    }
}

/// <summary>An empty cell, a title, or a name with its value.</summary>
public readonly record struct DORNInfoModel(string? Key, string? Value, string? Title = null);

/// <summary>Puts facts into the cells of a grid. With two columns, titles and long values have a row for themselves.</summary>
public sealed class DORNInfoPanelModel
{
    private readonly List<DORNInfoModel> infoModelList = [];
    private readonly bool? portrait;

    /// <param name="isPortrait">null asks the screen.</param>
    public DORNInfoPanelModel(bool? isPortrait = null) => portrait = isPortrait;

    private bool IsPortrait => portrait ?? ApplicationHelper.IsPortrait();

    public IReadOnlyList<DORNInfoModel> GetInfoList() => infoModelList;

    public void Clear() => infoModelList.Clear();

    public void AddGroupTitle(string title)
    {
        infoModelList.Add(new DORNInfoModel(null, null, title));
        AddRightEmptySpace();
    }

    public void AddKeyValue(string key, string? value, bool wholeLine)
    {
        infoModelList.Add(new DORNInfoModel(key, value));
        if (wholeLine)
            AddRightEmptySpace();
    }

    /// <summary>An empty row follows.</summary>
    public void AddGroupEnd()
    {
        if (!IsPortrait && infoModelList.Count % 2 == 1)
            infoModelList.Add(default);
        infoModelList.Add(default);
        AddRightEmptySpace();
    }

    internal void Fill(string isVPN)
    {
        Clear();
        foreach ((var title, var facts) in DORNEnvironment.Describe())
        {
            AddGroupTitle(title);
            foreach (var fact in facts)
            {
                if (fact.IsLong && !IsPortrait && infoModelList.Count % 2 == 1)
                    infoModelList.Add(default);
                AddKeyValue(fact.Key, fact.Value, fact.IsLong);
                if (fact.Key == "APIGateway")
                    AddKeyValue("VPN", isVPN, false);
            }
            AddGroupEnd();
        }
    }

    private void AddRightEmptySpace()
    {
        if (!IsPortrait)
            infoModelList.Add(default);
    }
}

public class DORNInfoCell : Behaviour
{
    private Text? textTitle, textLeft, textRight;

    public void SetupInfo(DORNInfoModel model)
    {
        textTitle = GameObject.BindChildComponent(textTitle, "DORNInfoPanelCell.TextTitle");
        textLeft = GameObject.BindChildComponent(textLeft, "DORNInfoPanelCell.TextLeft");
        textRight = GameObject.BindChildComponent(textRight, "DORNInfoPanelCell.TextRight");
        textTitle?.text = model.Title ?? "";
        textLeft?.text = model.Key == null ? "" : model.Key + " :";
        textRight?.text = model.Value ?? "";
    }
}
