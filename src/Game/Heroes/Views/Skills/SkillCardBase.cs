using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items.Cards;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Heroes.Views.Skills;

/// <summary>Shows a skill wherever one is seen: its picture in the colour of its rarity, its level, and the cards towards the next.</summary>
public class SkillCardBase : Component
{
    private int? _displayLevel;

    public required Card Card { get; init; }
    public CardProgressBar? CardProgressBar { get; init; }
    public EventList<SkillCardBase> OnCardPressed { get; } = new();

    /// <summary>Null on an empty card.</summary>
    public SkillData? SkillData { get; private set; }

    /// <summary>Null while the player does not own the skill.</summary>
    public SkillSaveData? SkillSaveData => SkillData is null || _displayLevel is not null ? null : SkillSaveData.Find(SkillData.ID);

    public TapButton BaseButton => Card;

    protected override void OnCreated() => Card.OnClick.Add(BaseButtonPress);

    /// <param name="skillData">Null empties the card.</param>
    public virtual void Bind(SkillData? skillData)
    {
        (SkillData, _displayLevel) = (skillData, null);
        RefreshView();
    }

    /// <summary>Shows somebody else's skill, whatever the player owns of it.</summary>
    public virtual void BindForDisplay(SkillData skillData, int displayLevel)
    {
        (SkillData, _displayLevel) = (skillData, displayLevel);
        RefreshView();
    }

    public virtual void RefreshView()
    {
        var save = SkillSaveData;
        CardProgressBar?.Object.Active = save is not null;
        if (SkillData is null)
        {
            Card.ShowEmpty();
            return;
        }

        Card.Show(SkillData.GetIcon(), RarityOf(SkillData), (save?.Level ?? _displayLevel) is { } level ? $"Lv. {level + 1}" : "");
        if (save is { Level: >= SkillData.MaxLevel })
            CardProgressBar?.SetMaxView();
        else if (save is not null)
            CardProgressBar?.SetView(save.Amount, SkillData.GetLevelCardNeed(save.Level));
        CardProgressBar?.HasPaleMarker = save?.FindLevelUpRefusal() is not null;
    }

    public virtual void BaseButtonPress() => OnCardPressed.Invoke(this);

    protected static int RarityOf(SkillData skill) => ItemLook.Of(skill).Rarity;
}
