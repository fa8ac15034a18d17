// Types that the combat framework and the game both have. The bare name is the game's.
global using QvAbilityData = QV.Abilities.AbilityData;
global using QvAffixType = QV.Affixes.AffixType;
global using QvBuffData = QV.Buffs.BuffData;
