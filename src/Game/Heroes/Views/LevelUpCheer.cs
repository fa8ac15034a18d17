using Velmoor.Engine.Sound;
using Velmoor.Game.Actors;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Heroes.Views;

/// <summary>Greets a new player level with a fanfare, a message, and a light around the hero.</summary>
internal sealed class LevelUpCheer : Component
{
    private int _level;

    protected override void OnActivated()
    {
        _level = PartySaveData.PlayerLevel;
        PartySaveData.OnPartySaveChanged += CheerIfRisen;
    }

    protected override void OnDeactivated() => PartySaveData.OnPartySaveChanged -= CheerIfRisen;

    private void CheerIfRisen()
    {
        var hasRisen = PartySaveData.PlayerLevel > _level;
        _level = PartySaveData.PlayerLevel;
        if (!hasRisen)
            return;

        Audio.Play("moments/LevelUp");
        HintViewManager.PlayMessage("LevelUp", _level);
        if (PartyManager.Instance?.LeaderHeroPlayer is { } hero)
            PoolingSystem.PlayEffect(Template.Named("LevelUpFX"), hero.Transform.Position);
    }
}
