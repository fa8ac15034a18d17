using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.WorldMap;

/// <summary>Turns the world map to one act.</summary>
public sealed class ActButton : Component
{
    public required int Act { get; init; }
    public required MapTab Button { get; init; }

    public void Show(bool isChosen, bool isReached, bool leadsToMission)
    {
        Button.Caption.Text = Act == LevelManager.EndGameAct ? Translate.T("WorldMap/EndGame") : Translate.T("Act", Act + 1);
        Button.Show(isChosen, isReached, leadsToMission);
    }

    internal static ActButton Add(Pane row, int act)
    {
        var tab = MapTab.Add(row, act == LevelManager.EndGameAct ? "EndGame" : $"Act{act + 1}", "");
        return tab.Object.Add(new ActButton { Act = act, Button = tab });
    }
}
